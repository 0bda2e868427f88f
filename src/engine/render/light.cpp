/*
 * Names the fields by which Light and LightRig are described.
 */
#include "engine/render/light.h"

DESCRIBE(Light) { FIELDS(from, sun, sky, bounce, haze, fog, dark, cover, exposure, tallest, hasShadows); }
DESCRIBE(LightRig) {
  type.Base<Component>();
  FIELDS(light);
}
