/*
 * Places a billboard over its target by way of the screen. The base class sets the rotation; then
 * the anchor is turned into pixels, shifted there and turned back, which keeps the gap on the
 * screen equal at any distance.
 */
#include "core/utils/BillboardV2.h"

DESCRIBE(BillboardV2) {
  type.Base<Billboard>();
  FIELDS(targetTransform, targetAtYZero, yOffset, yOffsetScreen, depthOffset);
}

void BillboardV2::OnLateFrame() {
  Billboard::OnLateFrame();
  CameraView* camera = Camera();
  Object* target = targetTransform ? targetTransform.Get() : object->Parent();
  if (!camera || !target) return;
  vec3 anchor = target->Position();
  anchor.y = (targetAtYZero ? 0 : anchor.y) + yOffset;
  vec3 pixel = camera->WorldToPixel(anchor);  // counted from the top
  // Less y is higher up, as pixels count from the top: on a screen 1000 high, 0.03 lifts it by 30.
  pixel.y -= yOffsetScreen * camera->Pixels().y;
  pixel.z -= depthOffset;
  object->SetPosition(camera->PixelToWorld(pixel));
}
