/*
 * Makes a gladiator's look and dresses a figure in it. CompleteSkinConfig lets the class info and
 * the rarity decide between a fixed preset, a premium one and pure chance, then stores the result
 * in the fighter. Presets pass through GenerateRandomSkinConfig as well, because what they leave
 * open is filled from a random look. ApplySkinConfig later translates the stored look into the
 * model names and colour swaps of the figure.
 */
#include "rules/gladiators/models/FighterVisualAspectConfigurator.h"

#include "data/gladiators/FighterData.h"
#include "engine/base/log.h"
#include "engine/base/random.h"
#include "engine/render/figure_view.h"
#include "rules/gladiators/classes/CharacterInfo.h"
#include "rules/gladiators/classes/FighterClasses.h"
#include "rules/gladiators/models/FighterModels.h"

DESCRIBE(FighterVisualAspectConfigurator) {
  type.Base<Component>();
  FIELDS(beards, hairs, tattooTextures, beardChance, hairChance, tattooChances, fixedSkinConfigs, premiumSkinConfigs);
}

namespace {
// An empty string means "none", whether the chance or an empty list decided it.
std::string Drawn(const std::vector<std::string>& from, float chance) {
  bool is = Random::General().Range(0.0f, 1.0f) < chance;
  return is && !from.empty() ? Random::General().Pick(from) : "";
}
}  // namespace

SavableSkinConfig FighterVisualAspectConfigurator::GenerateRandomSkinConfig() const {
  const SkinManager& skins = SkinManager::Instance();
  SavableSkinConfig config;
  config.beardName = Drawn(beards, beardChance);
  config.hairName = Drawn(hairs, hairChance);
  config.tattooName = Drawn(tattooTextures, 1);
  // 0 stands for no paint: TattoosOf then returns nothing, though tattooName may be filled.
  config.detailIndex = Random::General().Range(0.0f, 1.0f) < tattooChances ? Random::General().Range(1, 5) : 0;
  if (!skins.skinTones.empty()) config.skinHSLConfig = Random::General().Pick(skins.skinTones);
  // Adds the colours only. If the palettes are empty it changes nothing, and the names and skin
  // tone chosen above remain.
  skins.CreateRandomSkinConfig(config);
  return config;
}

SavableSkinConfig FighterVisualAspectConfigurator::OneOf(const SkinConfigs& known) const {
  SavableSkinConfig own = GenerateRandomSkinConfig();
  if (known.empty()) return own;
  // A copy, so that finishing it doesn't write into the preset that others share.
  SavableSkinConfig look = Random::General().Pick(known)->skinConfig;
  look.EndConfiguration(own);  // many may wear the same; the face is one's own unless it says otherwise
  return look;
}

SavableSkinConfig FighterVisualAspectConfigurator::RandomFixedSkinConfig() const {
  if (fixedSkinConfigs.empty()) Log::Info("FixedSkinConfigs is empty, generating a random one");
  return OneOf(fixedSkinConfigs);
}

SavableSkinConfig FighterVisualAspectConfigurator::RandomPremiumSkinConfig() const {
  // The lists fall back in steps: premium to fixed, and fixed, inside OneOf, to a random look.
  // With both empty there is still a result.
  if (!premiumSkinConfigs.empty()) return OneOf(premiumSkinConfigs);
  Log::Info("PremiumSkinConfigs is empty, randomizing a fixed one");
  return RandomFixedSkinConfig();
}

// Null when the prefab doesn't exist or has no configurator, so callers must check.
const FighterVisualAspectConfigurator* FighterVisualAspectConfigurator::BodyOf(const FighterData& fighter) {
  std::string path = FighterModels::GetVisualPrefabPath(fighter);
  const Object* body = Assets::Exists(path) ? Assets::Template(path) : nullptr;
  return body ? body->GetInChildren<FighterVisualAspectConfigurator>(true) : nullptr;
}

void FighterVisualAspectConfigurator::CompleteSkinConfig(FighterData& fighter) const {
  auto& own = fighter.savableSkinConfig;
  // A finished look is never drawn again.
  if (own && !own->endConfigurationNeeded) return;
  // Must stand before the first draw and live until the last. Adding, removing or reordering draws
  // further down changes the look that a given seed leads to.
  SeededDraws born(uint32_t(fighter.GetSkillGenerationSeed()));
  const CharacterInfo* look = FighterClasses::GetFighterInfo(fighter);
  // Without class info the kind is empty, equals neither constant below, and the look is left to
  // chance.
  auto kind = look ? look->GetConfigForRarity(fighter.rarity, true) : std::nullopt;
  SavableSkinConfig made = kind == RaritySkinConfigs::FIXED     ? RandomFixedSkinConfig()
                           : kind == RaritySkinConfigs::PREMIUM ? RandomPremiumSkinConfig()
                                                                : GenerateRandomSkinConfig();
  if (own)
    own->EndConfiguration(made);
  else
    own = made;
}

void FighterVisualAspectConfigurator::ApplySkinConfig(FigureView& figure, const SavableSkinConfig& look) {
  // Colours are appended, while marks, beard and hair are replaced.
  figure.swaps += SkinManager::SwapsOf(look);
  figure.marks = SkinManager::TattoosOf(look);
  // Model and colours share one string, as in "Name hair:#402010". Without a beard it must stay
  // empty, or the colours alone would pass for a model.
  figure.beard = look.beardName.empty() ? "" : look.beardName + SkinManager::BeardSwapsOf(look);
  // A helmet hides the hair, so it has to be set on the figure before this call.
  figure.hair = figure.helmet.empty() ? look.hairName : "";
}
