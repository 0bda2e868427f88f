#pragma once
#include "engine/world/component.h"
#include "rules/gladiators/models/SkinManager.h"

class FigureView;
struct FighterData;

// Gives a body its face: hair, beard, paint and colours, drawn once for each gladiator and kept with it.
class FighterVisualAspectConfigurator : public Component {
 public:
  std::vector<std::string> beards, hairs;  // models to choose from
  std::vector<std::string> tattooTextures;
  float beardChance = 0.5f, hairChance = 0.5f, tattooChances = 0.5f;
  using SkinConfigs = std::vector<AssetRef<SkinConfigScriptableObject>>;
  SkinConfigs fixedSkinConfigs, premiumSkinConfigs;
  DESCRIBED_CLASS(FighterVisualAspectConfigurator)

  SavableSkinConfig GenerateRandomSkinConfig() const;
  SavableSkinConfig RandomFixedSkinConfig() const;
  SavableSkinConfig RandomPremiumSkinConfig() const;

  static const FighterVisualAspectConfigurator* BodyOf(const FighterData& fighter);  // of his template
  // The gladiator's own look, made now when it has none yet or only colours. It follows from a number that he was born
  // with: he looks the same whether or not it was saved that somebody has seen him.
  void CompleteSkinConfig(FighterData& fighter) const;
  // Puts it on, below whatever the figure wears already.
  static void ApplySkinConfig(FigureView& figure, const SavableSkinConfig& look);

 private:
  SavableSkinConfig OneOf(const SkinConfigs& known) const;
};
