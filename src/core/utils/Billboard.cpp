/*
 * Gives the object the camera's own viewing direction each late frame, so that it lies parallel to
 * the screen instead of pointing at the camera's position.
 */
#include "core/utils/Billboard.h"

DESCRIBE(Billboard) {
  type.Base<Component>();
  FIELDS(cameraTransform, isVerticalBillboard);
}

void Billboard::OnLateFrame() {
  CameraView* camera = Camera();
  if (!camera) return;
  object->SetRotation(LookAlong(camera->object->Forward()));
  if (!isVerticalBillboard) return;
  // Only the tilt is cleared; the turn about the vertical axis still follows the camera.
  vec3 angles = object->Euler();
  object->SetEuler({0, angles.y, angles.z});
}
