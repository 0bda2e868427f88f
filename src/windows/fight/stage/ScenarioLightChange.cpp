/*
 * Makes colour and intensity settable; their product becomes the sun's light.
 */
#include "windows/fight/stage/ScenarioLightChange.h"

DESCRIBE(ScenarioLightChange) {
  type.Base<Component>();
  FIELDS(newColor, newIntensity);
}
