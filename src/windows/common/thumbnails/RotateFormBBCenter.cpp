/*
 * At the start sets the target's rotation and moves it so that its middle lies on the camera's
 * line through a place; then turns it about that point each frame.
 */
#include "windows/common/thumbnails/RotateFormBBCenter.h"

#include "engine/render/camera.h"
#include "engine/render/view.h"

DESCRIBE(RotateFormBBCenter) {
  type.Base<Component>();
  FIELDS(rotateCenter, target, initialRotation, desiredSizeOnScreen);
}

void RotateFormBBCenter::OnStart() {
  CameraView* camera = CameraView::Main();
  if (!target || !camera) return;
  target->SetEuler(initialRotation);
  Bounds bounds = BoundsOf(*target);
  if (bounds.IsEmpty()) return;
  // On the line from the eye through the place, as far away as its height asks for.
  vec3 eye = camera->object->Position(), place = (rotateCenter ? *rotateCenter : *object).Position();
  // Half the height the view must span, over the tangent of half the field: a model 2 high at
  // share 0.8 needs 1.25 / tan(30°), about 2.17, for a field of 60.
  float distance = bounds.Size().y / desiredSizeOnScreen / 2 / std::tan(glm::radians(camera->field) / 2);
  float ahead = glm::dot(place - eye, camera->object->Forward());
  // The distance counts along the camera's forward, hence the ratio. A place behind the camera
  // stays as it is.
  if (ahead > 0) place = eye + (place - eye) * (distance / ahead);
  target->SetPosition(target->Position() + place - bounds.Middle());
  rotatePosition = place;
}

void RotateFormBBCenter::OnFrame() {
  constexpr float SPEED = 30;  // degrees a second
  if (!target) return;
  quat turn = FromEuler({0, SPEED * Step(), 0});
  target->SetPosition(rotatePosition + turn * (target->Position() - rotatePosition));
  target->SetRotation(turn * target->Rotation());
}
