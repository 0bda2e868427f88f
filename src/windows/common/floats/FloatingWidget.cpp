/*
 * Works out the offset from the camera's present right-hand direction before each placing, so the
 * widget stays beside its target when the camera turns.
 */
#include "windows/common/floats/FloatingWidget.h"

#include "engine/render/camera.h"

DESCRIBE(FloatingWidget) {
  type.Base<Follow>();
  FIELDS(beside);
}

void FloatingWidget::Init(Object& over) {
  target = over;
  Reposition();
}
void FloatingWidget::Reposition() {
  const CameraView* eye = camera ? camera.Get() : CameraView::Main();
  if (eye) offset = eye->object->Right() * beside.x + vec3(0, beside.y, 0);
  Now();
}
