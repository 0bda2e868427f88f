#pragma once
#include "data/gladiators/SavableSkinConfig.h"
#include "engine/base/colour.h"
#include "engine/files/assets.h"

// The colours that people are made of, and how they are put together: "Fighters/Skins".
class SkinManager : public DataAsset {
 public:
  std::vector<SkinHSLConfig>
      skinTones;  // of the palette's skin: turned by degrees, times as strong (below 0: the opposite colour) and light
  std::vector<Colour> baseColorsForRandom, baseColorForRandomHair, colorPalleteTatoo;
  float mask2AngleOffset = 180, mask3AngleOffset = 60, mask4AngleOffset = 60;
  // What nobody chooses: how broad, tall and deep a body is, and models that make a face another one. Jaws are men's.
  std::vector<vec3> builds;
  std::vector<std::string> noses, jaws, signs;

  static const SkinManager& Instance();
  // Colours of clothes, hair, paint and helmet that go together.
  void CreateRandomSkinConfig(SavableSkinConfig& config) const;
  static Colour ColorHSLOffset(Colour color, float offset);  // its hue moved by so many degrees, either way

  static Colour SkinColour(const SkinHSLConfig& tone);

  // What a look changes about the models' colours: "skin:#d08a5e cloth:#7a3b2e". What it lacks stays as it is.
  static std::string SwapsOf(const SavableSkinConfig& config);
  // Where no sides fight, shoulders, crest and shield are of one's own first colour.
  static std::string OutsideFights(const SavableSkinConfig& config);
  // Enamel over the metal of a helmet that has no other look; its crest stays the side's.
  static std::string HelmetSwapsOf(const SavableSkinConfig& config);
  static std::string BeardSwapsOf(const SavableSkinConfig& config);
  static std::vector<std::string> TattoosOf(const SavableSkinConfig& config);
  // By a number that stays his for life.
  vec3 BuildOf(int number) const;
  std::vector<std::string> FaceOf(int number, bool isFemale) const;
  DESCRIBED_CLASS(SkinManager)
};

// A look that is the same for everybody who has it.
class SkinConfigScriptableObject : public DataAsset {
 public:
  SavableSkinConfig skinConfig;
  DESCRIBED_CLASS(SkinConfigScriptableObject)
};

// Looks for those whom a preset sets apart, by the body that wears them.
class SkinConfigsPackSO : public DataAsset {
 public:
  struct Skins {
    std::string visualPrefabId;
    std::vector<AssetRef<SkinConfigScriptableObject>> availableSkins;
    DESCRIBED(Skins)
  };
  std::vector<Skins> skinsForVisualFighters;
  std::optional<SavableSkinConfig> PickRandomSkinConfigForFighter(const std::string& visualPrefabId) const;
  DESCRIBED_CLASS(SkinConfigsPackSO)
};
