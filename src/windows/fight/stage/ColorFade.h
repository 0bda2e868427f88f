#pragma once
#include "engine/base/colour.h"
#include "engine/world/component.h"

// Lets what its object shows pulse, endlessly, from a colour to less of it.
class ColorFade : public Component {
 public:
  Colour initialColor;
  float endAlpha = 0.2f;
  float time = 3;  // one way
  DESCRIBED_CLASS(ColorFade)

 protected:
  void OnStart() override;
  void OnDisable() override;
};
