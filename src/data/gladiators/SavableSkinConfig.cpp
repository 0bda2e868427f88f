/*
 * Registers the saved look and completes one that began with colours only.
 * ToggleConfigurationNeeded marks such a look, and EndConfiguration later fills the rest from
 * another.
 */
#include "data/gladiators/SavableSkinConfig.h"

#include "engine/files/json.h"

DESCRIBE(SkinHSLConfig) {
  type.Name("SkinManager.SkinHSLConfig");
  FIELDS(skinHue, skinSaturation, skinLight);
}

DESCRIBE(SavableSkinConfig) {
  type.Name("SkinManager.SavableSkinConfig");
  FIELDS(colorMask1, colorMask2, colorMask3, colorMask4, colorMask5, colorDetail, colorBandage, detailIndex, hairColor1,
         hairColor2, beardColor1, beardColor2, hairName, beardName, tattooName, helmetColor1, helmetColor2,
         helmetColor3, helmetColor4, smoothnessModifier, skinHSLConfig, endConfigurationNeeded);
}

// Hair and beard colours, names, tattoo channel, smoothness and skin tone are left alone.
void SavableSkinConfig::PartialConfiguration(const SavableSkinConfig& other) {
  for (auto colour :
       {&SavableSkinConfig::colorMask1, &SavableSkinConfig::colorMask2, &SavableSkinConfig::colorMask3,
        &SavableSkinConfig::colorMask4, &SavableSkinConfig::colorMask5, &SavableSkinConfig::colorDetail,
        &SavableSkinConfig::colorBandage, &SavableSkinConfig::helmetColor1, &SavableSkinConfig::helmetColor2,
        &SavableSkinConfig::helmetColor3, &SavableSkinConfig::helmetColor4})
    this->*colour = other.*colour;
}

void SavableSkinConfig::EndConfiguration(const SavableSkinConfig& other) {
  if (!endConfigurationNeeded) return;
  // Starting from the other look brings in everything still open; this one's own colours are then
  // laid over it. Clearing the flag makes a second call do nothing.
  SavableSkinConfig whole = other;
  whole.PartialConfiguration(*this);
  whole.endConfigurationNeeded = false;
  *this = whole;
}

// Hashing the JSON means a new field affects the digest only once it is described above.
std::string SavableSkinConfig::Digest() const { return std::to_string(std::hash<std::string>()(ToJson(*this))); }
