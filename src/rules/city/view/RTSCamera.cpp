/*
 * Runs one kind of camera movement a frame: a flight begun by GoTo comes first, then following the
 * pointer near the screen's edges, then the player's own dragging and zooming. The flight and
 * MoveWithin pass their moves through BoundsClamp, which reads the segments cached at the start.
 * Input events note where a press began and whether it became a drag, while the steps read the
 * fingers held now. wasHeld_ joins the two and changes only at the end of a frame.
 */
#include "rules/city/view/RTSCamera.h"

#include "engine/base/log.h"
#include "engine/input/input.h"
#include "engine/render/collider.h"

Event<RTSCamera&> RTSCamera::OnZoom;

DESCRIBE(RTSCamera) {
  type.Base<Component>();
  FIELDS(inertiaReduction, inertiaMultiplier, umbralToStartMoving, layerMask, smooth, zoomSpeed, minZoom, maxZoom,
         zoomLimitsOffset, zoomSpringUmbral, zoomSpringCurve, transitionCurve, followMouse, normalizedFollowMouseBorder,
         followBorderSpeedMultiplier, screenResolutionChangerMultiplier, cameraBounds);
}

void RTSCamera::OnCreate() {
  oldTouch0Position = Pointer();
  Initialize();
  // A tap may begin and end before the next step.
  Input::Get().onEvent.Add(this, [this](const InputEvent& e) {
    // While a finger was already held, a further press changes neither the drag nor its starting
    // point.
    if (e.what == InputEvent::Press && !wasHeld_) IsMoving = false, pressedAt_ = e.at;
    // All of a drag may come within one picture.
    if (e.what == InputEvent::Release && CanMove && pressedAt_) IsMoving |= IsPull(*pressedAt_, e.at);
  });
}
void RTSCamera::Initialize() { cameraTarget = Get<CameraView>() ? Get<CameraView>() : CameraView::Main(); }

void RTSCamera::UpdateAndCacheSegments() {
  if (!cameraBounds) cameraBounds = Get<AbstractCameraBounds>();
  if (!cameraBounds) {
    Log::Error("[ERROR] A camera-bounds implementation must be attached to the same object: {0}", object->name);
    return SetEnabled(false);
  }
  // BoundsClamp reads only these cached segments, so changed bounds need another call.
  boundSegments = cameraBounds->GetBoundsSegments();
  cameraBounds->PlaceCameraInsideShape();
}

void RTSCamera::ToggleCamera(bool movement, bool zoom) {
  if (std::exchange(CanMove, movement) != movement) ClearInertia();
  CanZoom = zoom;
}

void RTSCamera::ClearInertia() {
  currentIndex = 0;
  timeCounter = 0;
  vectorsForInertia.fill(vec3(0));
  inertiaTraslation = vec3(0);
}

void RTSCamera::GoTo(vec3 newPosition, float zoomProgress, float time) {
  ClearInertia();
  // With limits of 5 and 20, a progress of 0.5 puts the camera 12.5 back from the place along its
  // view.
  float distance = glm::mix(minZoom, maxZoom, std::clamp(zoomProgress, 0.0f, 1.0f));
  transitionTargetPosition = newPosition - object->Forward() * distance;
  // TransitionStep divides by the time, so zero has to leave before a flight starts.
  if (time == 0) return object->SetPosition(transitionTargetPosition);
  transitionT = 0;
  transitionTime = time;
  transitionOriginalPosition = object->Position();
  IsTransitionActive = true;
}

std::optional<vec3> RTSCamera::GroundUnder(vec2 pixel) const {
  if (!cameraTarget) return std::nullopt;
  auto hit = Casts::Along(cameraTarget->RayThrough(pixel * screenResolutionChangerMultiplier), RAYCAST_MAX_DISTANCE,
                          layerMask);
  return hit ? std::optional(hit->point) : std::nullopt;
}
std::optional<vec3> RTSCamera::GroundAhead() const {
  auto hit = Casts::Along({object->Position(), object->Forward()}, RAYCAST_MAX_DISTANCE, layerMask);
  return hit ? std::optional(hit->point) : std::nullopt;
}
vec3 RTSCamera::GetFloorPosition() const { return GroundAhead().value_or(vec3(0)); }

float RTSCamera::GetNormalizedZoomProgress() const {
  // Not clamped, since ZoomRecovery needs the overshoot: with limits of 5 and 20, a distance of 23
  // gives 1.2.
  return (glm::distance(GetFloorPosition(), object->Position()) - minZoom) / std::abs(maxZoom - minZoom);
}

void RTSCamera::OnFrame() {
  if (IsTransitionActive)
    TransitionStep();
  else if (followMouse)
    FollowStep();
  else
    FreeStep();
  // Set last, so that the step above can still tell a new press or release from the frame before.
  wasHeld_ = FindFingers().count > 0;
}

void RTSCamera::TransitionStep() {
  float progress = transitionCurve.At(transitionT);
  vec3 wanted = glm::mix(transitionOriginalPosition, transitionTargetPosition, std::clamp(progress, 0.0f, 1.0f));
  Clamped clamped = BoundsClamp(wanted - object->Position());
  object->SetPosition(object->Position() + clamped.move);
  transitionT += Step() / transitionTime;
  if (progress < 1 && !clamped.hit) return;
  IsTransitionActive = false;
  // A finger held through the flight would otherwise pull the camera by all the way it went
  // meanwhile.
  oldTouch0Position = Pointer();
  OnZoom.Raise(*this);
}

void RTSCamera::FollowStep() {
  if (!cameraTarget) return;
  // With a line at 0.85, 0.95 gives 0.1, 0.05 gives -0.1, and whatever lies from 0.15 to 0.85
  // gives 0.
  auto beyond = [](float at, float line) { return at > line ? at - line : at < 1 - line ? at - (1 - line) : 0; };
  vec2 at = cameraTarget->PixelToViewport(Pointer());
  vec3 way(beyond(at.x, normalizedFollowMouseBorder.x), 0, beyond(at.y, normalizedFollowMouseBorder.y));
  vec3 move = object->Rotation() * way * followBorderSpeedMultiplier;
  MoveWithin({move.x, 0, move.z});
}

void RTSCamera::MoveWithin(vec3 translation) {
  if (translation == vec3(0)) return;
  Clamped clamped = BoundsClamp(translation);
  object->SetPosition(object->Position() + clamped.move);
  // The first move must already be applied, because BordersSlide starts from the object's
  // position.
  if (clamped.hit && clamped.rest != vec3(0))
    object->SetPosition(object->Position() + BordersSlide(*clamped.hit, clamped.rest));
}
