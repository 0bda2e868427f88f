#pragma once
#include "core/utils/Billboard.h"

// One that also floats over its target: always as high above it on the screen, and a little nearer to the camera.
class BillboardV2 : public Billboard {
 public:
  Ref<Object> targetTransform;  // none: the parent
  bool targetAtYZero = true;    // counts from the ground below the target
  float yOffset = 1.15f;        // in the world
  float yOffsetScreen = 0.03f;  // share of the screen's height
  float depthOffset = 1;
  DESCRIBED_CLASS(BillboardV2)

 protected:
  void OnLateFrame() override;
};
