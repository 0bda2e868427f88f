#pragma once
#include "core/CityCamera.h"
#include "rules/city/view/CameraBoundsShapes.h"
#include "rules/city/view/RTSCamera.h"

// What the rest of the game asks of the camera over a city or a map; beside its RTSCamera.
class CameraBehaviour : public Component, public CityCamera {
 public:
  static inline Ref<CameraBehaviour> Instance;
  Ref<Object> spinCameraPositon;  // from where the spin wheel is seen
  DESCRIBED_CLASS(CameraBehaviour)

  void Initialize(vec3 initialPosition);  // 0: it stays where it is
  // Looks at a place of the floor, 0 as near as it goes and 1 as far; smoothly in so many seconds, or at once.
  void GoTo(vec3 target, float zoom, bool smooth, float transitionSmooth);
  void ToggleDrag(bool toggle);
  void ToggleZoom(bool toggle);
  void ToggleCamera(bool toggle) override { ToggleDrag(toggle), ToggleZoom(toggle); }
  void TutorialLockDrag(bool lock);  // until it is unlocked nobody else can let the player drag
  bool ThereWasADrag() const;        // the last press was no tap
  vec3 GetFloorCenteredPosition() const;
  float GetNormalizedZoom() const;
  bool FollowOnBorders() const { return RtsCamera && RtsCamera->followMouse; }
  void SetFollowOnBorders(bool on);
  void MoveToSpinPosition();
  void ResetPosition();

  bool CanMove() const override { return RtsCamera && RtsCamera->CanMove; }
  void SetMove(bool on) override { ToggleDrag(on); }
  bool CanZoom() const override { return RtsCamera && RtsCamera->CanZoom; }
  void SetZoom(bool on) override { ToggleZoom(on); }
  bool HasJustDragged() const override { return ThereWasADrag(); }

  Ref<RTSCamera> RtsCamera;

 protected:
  void OnCreate() override;
  void OnFrame() override;
  void OnDestroy() override;

 private:
  bool tutorialLocked = false;
  vec3 originalRotation{0}, lastPosition{0};
  Ref<DynamicRectCameraBounds> dynamicBounds;
  std::optional<float> oldZoomProgress;
};
