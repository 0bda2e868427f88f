#pragma once
#include "engine/render/camera.h"

// Turns its object towards the camera, after everything has moved.
class Billboard : public Component {
 public:
  Ref<CameraView> cameraTransform;   // none: the main one
  bool isVerticalBillboard = false;  // stays upright
  DESCRIBED_CLASS(Billboard)

 protected:
  void OnLateFrame() override;
  CameraView* Camera() const { return cameraTransform ? cameraTransform.Get() : CameraView::Main(); }
};
