/*
 * Dresses a scene's body when it starts, taking the fixed look or a random one, and tints its
 * helmet last. It needs both a configurator and a figure on or below its object, and does nothing
 * if either is missing.
 */
#include "rules/gladiators/models/StandAloneVisualFighterConfiguration.h"

#include "engine/render/figure_view.h"
#include "rules/gladiators/models/FighterVisualAspectConfigurator.h"

DESCRIBE(StandAloneVisualFighterConfiguration) {
  type.Base<Component>();
  FIELDS(fixedConfig);
}

void StandAloneVisualFighterConfiguration::UpdateFixedConfig() {
  auto* aspect = object->GetInChildren<FighterVisualAspectConfigurator>(true);
  auto* figure = object->GetInChildren<FigureView>(true);
  if (!aspect || !figure) return;
  SavableSkinConfig look = fixedConfig ? fixedConfig->skinConfig : aspect->GenerateRandomSkinConfig();
  if (look.endConfigurationNeeded) look.EndConfiguration(aspect->GenerateRandomSkinConfig());
  aspect->ApplySkinConfig(*figure, look);
  CheckForHelemtTint(*figure, look);
}

void StandAloneVisualFighterConfiguration::CheckForHelemtTint(FigureView& figure, const SavableSkinConfig& look) {
  // The tint is appended to the helmet's own string. Bare heads are skipped, since text there
  // would no longer mean "no helmet".
  if (!figure.helmet.empty()) figure.helmet += SkinManager::HelmetSwapsOf(look);
}
