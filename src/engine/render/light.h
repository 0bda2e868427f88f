#pragma once
#include "engine/base/colour.h"
#include "engine/world/component.h"

// The light of a scene. Colours of light may be brighter than 1.
struct Light {
  vec3 from{-0.8f, 0.56f, -0.3f};  // towards the sun
  vec3 sun{1.45f, 1.08f, 0.64f};
  vec3 sky{0.33f, 0.39f, 0.62f};        // from above into shadows,
  vec3 bounce{0.40f, 0.28f, 0.22f};     // and from the ground
  Colour haze = Colour::Hex(0xE6B380);  // of far things
  vec4 fog{60, 120, 0.35f, 8};          // haze begins, is full, how much, and thins out above that height
  vec3 dark{18, 40, 0.35f};             // darkness around what is looked at: begins, is full, how much
  vec4 cover{0};                        // what lies on all that faces up, like snow: its colour, and how much
  float exposure = 1;
  float tallest = 9;       // what stands in the scene; shadows begin there
  bool hasShadows = true;  // unless the screen's quality leaves them out
  DESCRIBED(Light)
};

// The light of the scene that it is in: the first active one counts.
class LightRig : public Component {
 public:
  Light light;
  DESCRIBED_CLASS(LightRig)
};
