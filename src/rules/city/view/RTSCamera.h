#pragma once
#include "engine/base/curve.h"
#include "engine/render/camera.h"
#include "rules/city/view/AbstractCameraBounds.h"

// Moves its camera over the ground: one finger pulls the land along, two fingers or the wheel come closer, and a
// released pull glides on. Everything stays within the bounds. It counts on 60 steps a second.
class RTSCamera : public Component {
 public:
  static constexpr float RAYCAST_MAX_DISTANCE = 100;
  static constexpr float TIME_TO_CLEAR_INERTIA_IF_STATIONARY = 0.05f;
  static constexpr float ZOOM_OUTOFLIMITS_RECOVER_SPEED = 100;
  static constexpr float INERTIA_MAGNITUDE_UMBRAL = 0.02f;  // a shorter glide is none
  static constexpr float MAX_ZOOM_DELTA = 6;
  static constexpr float TIME_TO_READ_INERTIA = 0.1f;
  static Event<RTSCamera&> OnZoom;

  float inertiaReduction = 0.9f, inertiaMultiplier = 0.7f;
  float umbralToStartMoving = 0.0005f;  // squared, on the ground; a shorter way is still a tap
  int layerMask = -1;                   // of the ground
  float smooth = 10, zoomSpeed = 20;
  float minZoom = 5, maxZoom = 20;  // distances from the ground along the view
  float zoomLimitsOffset = 0.2f, zoomSpringUmbral = 0.3f;
  Curve zoomSpringCurve, transitionCurve;
  bool followMouse = false;
  vec2 normalizedFollowMouseBorder{0.85f, 0.85f};  // beyond these lines the camera follows the pointer
  float followBorderSpeedMultiplier = 3;
  float screenResolutionChangerMultiplier = 1;
  Ref<AbstractCameraBounds> cameraBounds;  // none: those beside it

  bool CanMove = true, CanZoom = true;
  bool IsMoving = false;  // the press has become a drag
  bool IsTransitionActive = false;
  DESCRIBED_CLASS(RTSCamera)

  void Initialize();
  void UpdateAndCacheSegments();
  void ToggleCamera(bool movement, bool zoom);
  void ClearInertia();
  // Looks at a place of the ground; 0 is as near as it goes. Without a time it is there at once.
  void GoTo(vec3 newPosition, float zoomProgress, float time);
  vec3 GetFloorPosition() const;  // that it looks at; 0 where there is no ground
  float GetNormalizedZoomProgress() const;

  // What of a move stays inside, what is left over, and the side that it met.
  struct Clamped {
    vec3 move{0}, rest{0};
    const AbstractCameraBounds::BoundsSegment* hit = nullptr;
  };
  Clamped BoundsClamp(vec3 translation) const;
  vec3 BordersSlide(const AbstractCameraBounds::BoundsSegment& along, vec3 rest) const;

 protected:
  void OnCreate() override;
  void OnStart() override { UpdateAndCacheSegments(); }
  void OnFrame() override;
  void OnDestroy() override { OnZoom.Clear(); }

 private:
  static constexpr size_t SAMPLES = 6;  // of TIME_TO_READ_INERTIA, one a step
  struct Fingers {
    int count = 0;
    std::array<int, 2> ids{};
  };
  Fingers FindFingers() const;
  std::optional<vec3> GroundUnder(vec2 pixel) const;
  std::optional<vec3> GroundAhead() const;
  vec3 PixelPerfectPanTraslation(vec2 current, vec2 last) const;
  bool IsPull(vec2 from, vec2 to) const;  // and no tap of a finger that trembles
  vec3 ZoomTraslation(const Fingers& fingers) const;
  vec3 WheelTraslation(float wheel) const;
  vec3 ZoomClamp(vec3 translation) const;
  vec3 GetInertiaTraslation() const;
  void TransitionStep();
  void FollowStep();
  void FreeStep();
  vec3 PanStep(const Fingers& fingers, vec2 pointer);
  vec3 ZoomRecovery() const;
  void MoveWithin(vec3 translation);
  vec2 Pointer() const;

  Ref<CameraView> cameraTarget;
  AbstractCameraBounds::Segments boundSegments;
  vec2 oldTouch0Position{0}, initialTouchPosition{0};
  std::optional<vec2> pressedAt_;  // none where the press came before the scene
  std::optional<vec2> apart_;      // from one of two fingers to the other, when that came
  std::array<vec3, SAMPLES> vectorsForInertia{};
  size_t currentIndex = 0;
  float timeCounter = 0, stationaryCounter = 0;
  bool wasZooming = false, wasHeld_ = false;
  vec3 inertiaTraslation{0}, targetTraslation{0};
  vec3 transitionTargetPosition{0}, transitionOriginalPosition{0};
  float transitionTime = 1, transitionT = 0;
};
