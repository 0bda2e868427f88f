#pragma once
#include "engine/world/component.h"

// Beside the light of the models that windows show: gives them some of the colour of the scene behind the window.
class ColorCorrectionLUTAutoChanger : public Component {
 public:
  float strength = 0.4f;
  DESCRIBED_CLASS(ColorCorrectionLUTAutoChanger)

 protected:
  void OnCreate() override;
};
