#include "data/gladiators/SavableSkinConfig.h"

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
