#pragma once
#include "engine/world/component.h"

// A turntable of a scene: stands a model in the middle of a place, as large as it should look, and turns it.
class RotateFormBBCenter : public Component {
 public:
  Ref<Object> rotateCenter;  // the place; none: its own object
  Ref<Object> target;
  vec3 initialRotation{0};
  float desiredSizeOnScreen = 0.8f;  // share of the screen's height
  DESCRIBED_CLASS(RotateFormBBCenter)

 protected:
  void OnStart() override;
  void OnFrame() override;

 private:
  vec3 rotatePosition{0};
};
