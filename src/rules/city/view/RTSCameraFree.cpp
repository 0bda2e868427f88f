// The camera in the player's hands, and how it keeps within its bounds.
#include "engine/input/drag.h"
#include "rules/city/view/RTSCamera.h"

namespace {
constexpr float WHEEL_NOTCH = 3;  // what one notch of a wheel counts as
constexpr int MOST_FINGERS = 10;

float ClampZoomDelta(float delta) { return std::clamp(delta, -RTSCamera::MAX_ZOOM_DELTA, RTSCamera::MAX_ZOOM_DELTA); }
vec3 Flat(vec3 v) { return {v.x, 0, v.z}; }
}  // namespace

// Counts all held fingers but keeps the ids of the lowest two. With three held, FreeStep neither
// pinches nor pans. With none, ids[0] stays 0, so Pointer reads finger 0.
RTSCamera::Fingers RTSCamera::FindFingers() const {
  Fingers found;
  Input& input = Input::Get();
  for (int finger = 0; finger < MOST_FINGERS; ++finger)
    if (input.IsHeld(GetClock(), finger)) {
      if (found.count < 2) found.ids[size_t(found.count)] = finger;
      ++found.count;
    }
  return found;
}
vec2 RTSCamera::Pointer() const { return Input::Get().Position(FindFingers().ids[0]); }

vec3 RTSCamera::PixelPerfectPanTraslation(vec2 current, vec2 last) const {
  // Both rays leave the camera as it stands now. Ground at x 3 under the last pixel and x 5 under
  // the current one moves the camera by -2, which brings the 3 back under the finger.
  auto now = GroundUnder(current), before = GroundUnder(last);
  return now && before ? Flat(*before - *now) : vec3(0);
}

// Far away a pixel is a long way on the ground: what no button takes for a drag is none here either.
bool RTSCamera::IsPull(vec2 from, vec2 to) const {
  if (!IsDrag(from, to)) return false;
  vec3 way = PixelPerfectPanTraslation(to, from);
  // Compared squared: a limit of 0.0005 is a way of about 0.022.
  return glm::dot(way, way) > umbralToStartMoving;
}

vec3 RTSCamera::ZoomTraslation(const Fingers& fingers) const {
  if (!cameraTarget) return vec3(0);
  Input& input = Input::Get();
  vec2 a = input.Position(fingers.ids[0]), b = input.Position(fingers.ids[1]);
  vec2 lastA = a - input.Moved(GetClock(), fingers.ids[0]), lastB = b - input.Moved(GetClock(), fingers.ids[1]);
  auto ground = [this](vec2 pixel) { return GroundUnder(pixel).value_or(vec3(0)); };
  // Spreading fingers span more ground, so delta is positive and leads inwards. The clamp limits
  // this part to 6 * 20 / 60 = 2 units a step, before the pan of the midpoint is added.
  float delta = ClampZoomDelta(glm::distance(ground(a), ground(b)) - glm::distance(ground(lastA), ground(lastB)));
  vec3 towards = cameraTarget->RayThrough((a + b) * 0.5f).direction;
  return towards * delta * zoomSpeed * Step() + PixelPerfectPanTraslation((a + b) * 0.5f, (lastA + lastB) * 0.5f);
}
vec3 RTSCamera::WheelTraslation(float wheel) const {
  if (!cameraTarget) return vec3(0);
  // Along a direction of length 1, one notch gives 3 / 60 * 20 * 0.5 = 0.5 units a step; from two
  // notches on the clamp holds it at 1.
  return cameraTarget->RayThrough(Input::Get().Position()).direction * ClampZoomDelta(wheel * WHEEL_NOTCH) * Step() *
         zoomSpeed * 0.5f;
}

vec3 RTSCamera::ZoomClamp(vec3 translation) const {
  float progress = GetNormalizedZoomProgress();
  float inwards = glm::dot(translation, object->Forward());
  float at = 1;
  // A move away from the near limit reads the curve at 1. With an offset of 0.2 and an umbral of
  // 0.3, going in at progress 0.05 reads it at 0.83, and at progress -0.2 at 0.
  if (inwards > 0 && progress + zoomLimitsOffset <= zoomSpringUmbral)
    at = (progress + zoomLimitsOffset) / zoomSpringUmbral;
  else if (inwards < 0 && progress + zoomLimitsOffset >= 1 - zoomSpringUmbral)
    at = (1 - progress + zoomLimitsOffset) / zoomSpringUmbral;
  return translation * zoomSpringCurve.At(at);
}

vec3 RTSCamera::GetInertiaTraslation() const {
  constexpr float NOTHING = 0.000001f;
  vec3 sum(0);
  int count = 0;
  // Empty slots stay out of the mean: two samples of 0.3 and four empty ones give 0.3, not 0.1.
  for (vec3 sample : vectorsForInertia)
    if (glm::dot(sample, sample) > NOTHING) sum += sample, ++count;
  vec3 mean = count ? sum / float(count) : vec3(0);
  return glm::length(mean) < INERTIA_MAGNITUDE_UMBRAL ? vec3(0) : mean;
}

void RTSCamera::FreeStep() {
  Fingers fingers = FindFingers();
  bool held = fingers.count > 0;
  vec2 pointer = held ? Input::Get().Position(fingers.ids[0]) : vec2(0);
  vec3 wanted(0);
  if (held && !wasHeld_) {
    // The finger may have moved on before this step, so the pull is measured from where the press
    // came.
    oldTouch0Position = initialTouchPosition = pressedAt_.value_or(pointer);
    ClearInertia();
  }
  // No glide follows a zoom, as wasZooming stays set until PanStep clears it further down.
  if (!held && wasHeld_ && !wasZooming) inertiaTraslation = GetInertiaTraslation();

  float wheel = Input::Get().Wheel(GetClock());
  if (fingers.count != 2) apart_.reset();
  if (fingers.count == 2 && CanZoom) {
    const vec2 apart = Input::Get().Position(fingers.ids[1]) - Input::Get().Position(fingers.ids[0]);
    if (!apart_) apart_ = apart;
    IsMoving |= IsDrag(*apart_, apart);  // whoever zooms presses nothing
    auto moved = [&](int finger) { return Input::Get().Moved(GetClock(), finger) != vec2(0); };
    bool bothMoved = moved(fingers.ids[0]) && moved(fingers.ids[1]);
    if (bothMoved) wanted = ZoomClamp(ZoomTraslation(fingers));
    ClearInertia();
    wasZooming = true;
    if (bothMoved) OnZoom.Raise(*this);
  } else if (wheel != 0 && CanZoom) {
    wanted = ZoomClamp(WheelTraslation(wheel));
    ClearInertia();
    wasZooming = true;
    OnZoom.Raise(*this);
  } else {
    wanted = PanStep(fingers, pointer) + ZoomRecovery();
  }
  if (!held) {
    wanted += inertiaTraslation;
    // Counted by steps, not by time: 0.9 leaves about 35% after ten steps.
    inertiaTraslation *= inertiaReduction;
  }
  // At 60 steps a second a smooth of 10 closes a sixth of the gap each step. The clamp keeps a
  // long step from overshooting.
  targetTraslation += (wanted - targetTraslation) * std::clamp(Step() * smooth, 0.0f, 1.0f);
  MoveWithin(targetTraslation);
}

vec3 RTSCamera::PanStep(const Fingers& fingers, vec2 pointer) {
  // The old position is not kept up during a zoom, so the first pan after it would jump.
  if (std::exchange(wasZooming, false)) oldTouch0Position = pointer;
  Input& input = Input::Get();
  bool moved = fingers.count == 1 && input.Moved(GetClock(), fingers.ids[0]) != vec2(0);
  // A mouse held still goes on below and records steps of zero. A still finger stops here, and
  // after 0.05 s it loses its glide.
  if (!CanMove || !(moved || (fingers.count == 1 && input.HasMouse()))) {
    if (fingers.count == 1 && !moved && (stationaryCounter += Step()) >= TIME_TO_CLEAR_INERTIA_IF_STATIONARY) {
      ClearInertia();
      stationaryCounter = 0;
    }
    if (!CanMove) oldTouch0Position = pointer;  // what it does meanwhile is for others
    return vec3(0);
  }
  stationaryCounter = 0;
  // oldTouch0Position is left alone until the pull counts, so the first step covers the whole way
  // so far.
  if (!IsMoving && !IsPull(initialTouchPosition, pointer)) return vec3(0);
  IsMoving = true;
  vec3 step = PixelPerfectPanTraslation(pointer, oldTouch0Position);
  oldTouch0Position = pointer;
  // The samples start over after 0.1 s, six steps at 60 a second. The modulo keeps the index in
  // range when steps are shorter.
  if (timeCounter >= TIME_TO_READ_INERTIA) ClearInertia();
  vectorsForInertia[currentIndex] = step * inertiaMultiplier;
  currentIndex = (currentIndex + 1) % SAMPLES;
  timeCounter += Step();
  return step;
}

vec3 RTSCamera::ZoomRecovery() const {
  float progress = GetNormalizedZoomProgress();
  // Positive past the far limit, which leads forwards, and negative past the near one, which leads
  // back. Progress 1.2 gives 0.2 / 60 * 100 = 0.33 units a step.
  float beyond = progress > 1 ? progress - 1 : std::min(progress, 0.0f);
  return object->Forward() * beyond * Step() * ZOOM_OUTOFLIMITS_RECOVER_SPEED;
}

RTSCamera::Clamped RTSCamera::BoundsClamp(vec3 translation) const {
  vec3 from = Flat(object->Position()), move = Flat(translation);
  const AbstractCameraBounds::BoundsSegment* hit = nullptr;
  vec3 point(0);
  for (auto& side : boundSegments) {
    // Only a side through which the move heads outwards can stop it.
    if (glm::cross(move, side->Direction).y <= 0) continue;
    auto met = side->LineLineIntersection(from, move);
    if (met && (!hit || glm::distance(from, *met) < glm::distance(from, point))) hit = side.get(), point = *met;
  }
  // A move of 10 that meets its side after 4 goes 4 and leaves 6 as the rest; a move of 3 comes
  // back whole.
  if (!hit || glm::cross(hit->Direction, point - (from + move)).y <= 0) return {translation};
  vec3 way = point - from;
  return {{way.x, translation.y, way.z}, {translation.x - way.x, -point.y, translation.z - way.z}, hit};
}

vec3 RTSCamera::BordersSlide(const AbstractCameraBounds::BoundsSegment& along, vec3 rest) const {
  vec3 from = Flat(object->Position());
  // Dividing by the squared length makes the length of Direction irrelevant: a rest of (3, 0, 4)
  // along (2, 0, 0) slides by (3, 0, 0).
  vec3 slide = along.Direction * (glm::dot(Flat(rest), along.Direction) / glm::dot(along.Direction, along.Direction));
  slide.y = rest.y;
  const AbstractCameraBounds::BoundsSegment* next = nullptr;
  for (auto* side : {along.Next, along.Previous})
    if (!next && glm::cross(slide, side->Direction).y > 0) next = side;
  if (!next) return slide;
  bool nearerToA = glm::distance(from, next->pointA) < glm::distance(from, next->pointB);
  vec3 corner = nearerToA ? next->pointA : next->pointB;
  // A slide that would end beyond the neighbouring side stops at that side's nearer end.
  if (glm::cross(next->Direction, corner - (from + Flat(slide))).y <= 0) return slide;
  return {corner.x - from.x, rest.y, corner.z - from.z};
}
