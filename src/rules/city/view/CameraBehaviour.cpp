/*
 * Passes what the game wants of the city camera on to the RTSCamera beside it, and registers
 * itself as the current camera. Each frame it compares the zoom with the last one and, on a
 * change, reshapes the dynamic bounds. Most calls do nothing while there is no RTSCamera.
 */
#include "rules/city/view/CameraBehaviour.h"

DESCRIBE(CameraBehaviour) {
  type.Base<Component>();
  FIELDS(spinCameraPositon);
}

void CameraBehaviour::OnCreate() {
  Instance = this;
  CityCamera::current = this;
  originalRotation = object->LocalEuler();
  dynamicBounds = Get<DynamicRectCameraBounds>();
  RtsCamera = Get<RTSCamera>();
}
void CameraBehaviour::OnDestroy() {
  // Another camera may have taken the place already and must not be cleared.
  if (CityCamera::current == this) CityCamera::current = nullptr;
}

void CameraBehaviour::Initialize(vec3 initialPosition) {
  if (initialPosition != vec3(0)) object->SetPosition(initialPosition);
  RtsCamera = Get<RTSCamera>();
  if (RtsCamera) RtsCamera->Initialize();
}

void CameraBehaviour::OnFrame() {
  if (!dynamicBounds || !RtsCamera) return;
  float progress = 1 - GetNormalizedZoom();
  // The remembered value starts empty, so the first frame always sets the bounds.
  if (oldZoomProgress == progress) return;
  oldZoomProgress = progress;
  dynamicBounds->SetProgress(progress);
  // The sides have moved, so the camera has to take them over anew.
  RtsCamera->UpdateAndCacheSegments();
}

void CameraBehaviour::GoTo(vec3 target, float zoom, bool smooth, float transitionSmooth) {
  if (RtsCamera) RtsCamera->GoTo(target, zoom, smooth ? transitionSmooth : 0);
}
void CameraBehaviour::ToggleDrag(bool toggle) {
  if (!tutorialLocked && RtsCamera) RtsCamera->ToggleCamera(toggle, RtsCamera->CanZoom);
}
void CameraBehaviour::ToggleZoom(bool toggle) {
  if (RtsCamera) RtsCamera->ToggleCamera(RtsCamera->CanMove, toggle);
}
void CameraBehaviour::TutorialLockDrag(bool lock) {
  // The lock is lifted first because ToggleDrag ignores calls while it holds; otherwise a second
  // call could not change anything.
  tutorialLocked = false;
  ToggleDrag(!lock);
  tutorialLocked = lock;
}
bool CameraBehaviour::ThereWasADrag() const { return !tutorialLocked && RtsCamera && RtsCamera->IsMoving; }
vec3 CameraBehaviour::GetFloorCenteredPosition() const { return RtsCamera ? RtsCamera->GetFloorPosition() : vec3(0); }
float CameraBehaviour::GetNormalizedZoom() const { return RtsCamera ? RtsCamera->GetNormalizedZoomProgress() : 0; }
void CameraBehaviour::SetFollowOnBorders(bool on) {
  if (RtsCamera) RtsCamera->followMouse = on;
}

void CameraBehaviour::MoveToSpinPosition() {
  // Saved even without a spin place, so that ResetPosition has somewhere to return to.
  // ResetPosition therefore belongs after this call.
  lastPosition = object->Position();
  if (!spinCameraPositon) return;
  object->SetPosition(spinCameraPositon->Position());
  object->SetRotation(spinCameraPositon->Rotation());
}
void CameraBehaviour::ResetPosition() {
  object->SetLocalEuler(originalRotation);
  object->SetPosition(lastPosition);
}
