#pragma once
#include "engine/base/type.h"

struct SkinHSLConfig {
  float skinHue = 0;
  float skinSaturation = 1;
  float skinLight = 1;
  DESCRIBED(SkinHSLConfig)
};

// How a gladiator looks, as it is saved. Colours are red, green, blue, opacity.
struct SavableSkinConfig {
  vec4 colorMask1{}, colorMask2{}, colorMask3{}, colorMask4{}, colorMask5{};
  vec4 colorDetail{};  // tattoo
  vec4 colorBandage{};
  int detailIndex = 0;  // tattoo channel, 0 for none
  vec4 hairColor1{}, hairColor2{}, beardColor1{}, beardColor2{};
  std::string hairName, beardName, tattooName;
  vec4 helmetColor1{}, helmetColor2{}, helmetColor3{}, helmetColor4{};
  float smoothnessModifier = 1;
  SkinHSLConfig skinHSLConfig;
  bool endConfigurationNeeded = false;  // only the colours are known so far

  void PartialConfiguration(const SavableSkinConfig& other);  // takes the colours of body, clothes and helmet
  void ToggleConfigurationNeeded() { endConfigurationNeeded = true; }
  void EndConfiguration(const SavableSkinConfig& other);  // takes what is still open
  std::string Digest() const;                             // short, and another one for another look
  DESCRIBED(SavableSkinConfig)
};
