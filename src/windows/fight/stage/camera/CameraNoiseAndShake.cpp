/*
 * Works out two independent offsets a frame, a shake and a drift, and stores their sum for whoever
 * places the camera. Both head for random points around zero and draw a new one when the last is
 * nearly reached. A shake ends by its time, while the drift goes on as long as positionNoise is
 * not zero.
 */
#include "windows/fight/stage/camera/CameraNoiseAndShake.h"

#include "engine/render/camera.h"
#include "engine/world/tween.h"

DESCRIBE(CameraNoiseAndShake) {
  type.Base<Component>();
  FIELDS(positionNoise, noisePositionSpeed, noisePositionCurve, useLocalSpace);
}

namespace {
constexpr float NEAR = 0.001f;  // squared: a target is reached
constexpr float SETTLING = 0.075f;
constexpr float SMOOTH_CHANGE = 5, SMOOTH_STOP = 0.2f;

float SquaredDistance(vec3 a, vec3 b) { return glm::dot(a - b, a - b); }
vec3 Unit(vec3 v) { return v == vec3(0) ? v : glm::normalize(v); }
}  // namespace

void CameraNoiseAndShake::ShakeMain(float time, float force, vec3 movement) {
  CameraView* main = CameraView::Main();
  if (auto* shaker = main ? main->Get<CameraNoiseAndShake>() : nullptr) shaker->Shake(time, force, movement);
}

// The present offset is kept, so a new shake goes on from there without a jump.
void CameraNoiseAndShake::Shake(float time, float force, vec3 movement) {
  originalTargetShake_ = movement;
  shakeSpeed_ = force;
  shakeTime_ = time;
}

vec3 CameraNoiseAndShake::DrawWithin(vec3 range) {
  Random& random = Random::Looks();
  vec3 drawn;
  // The sign of a range does not matter: 2 and -2 both draw from -2 to 2.
  for (int i = 0; i < 3; ++i) drawn[i] = random.Range(-std::abs(range[i]), std::abs(range[i]));
  return useLocalSpace ? object->Rotation() * drawn : drawn;
}

void CameraNoiseAndShake::StepShake(float step) {
  if (shakeTime_ > 0) {
    shakeTime_ -= step;
    if (shakeTime_ < SETTLING) {
      // The speed is one over the time left, so the offset is home when the shake ends: with 0.05
      // s left it is 20, and a frame of 0.02 s covers 0.4 of the way.
      shakeSpeed_ = 1 / std::max(0.01f, shakeTime_);
      targetShakePosition_ = vec3(0);
    } else if (SquaredDistance(currentShakePosition_, targetShakePosition_) < NEAR) {
      targetShakePosition_ = DrawWithin(originalTargetShake_);
    }
  }
  // Beyond a share of 1 the offset would shoot past its target.
  currentShakePosition_ += (targetShakePosition_ - currentShakePosition_) * std::clamp(step * shakeSpeed_, 0.0f, 1.0f);
}

void CameraNoiseAndShake::StepNoise(float step) {
  if (SquaredDistance(currentPositionNoise_, targetNoise_) < NEAR) targetNoise_ = DrawWithin(positionNoise);
  // 1 when the target lies straight outwards, -1 when it lies across the centre, and 0 if either
  // is zero.
  float ahead = glm::dot(Unit(targetNoise_), Unit(currentPositionNoise_));
  float most = step * noisePositionSpeed * (noisePositionCurve.keys.empty() ? 1 : noisePositionCurve.At(ahead));
  vec3 way = targetNoise_ - currentPositionNoise_;
  float length = glm::length(way);
  // Landing on a near target also keeps a length of zero from being divided by.
  currentPositionNoise_ = length <= most ? targetNoise_ : currentPositionNoise_ + way / length * most;
}

void CameraNoiseAndShake::OnFrame() {
  StepShake(Step());
  StepNoise(Step());
  noiseAndShakePosition_ = currentPositionNoise_ + currentShakePosition_;
}

void CameraNoiseAndShake::ChangeNoiseOptions(float newSpeed, vec3 noiseOffset, bool smoothChange) {
  if (!smoothChange) {
    noisePositionSpeed = newSpeed;
    positionNoise = noiseOffset;
    return;
  }
  Tweens::To(
      *this, [this] { return noisePositionSpeed; }, [this](float v) { noisePositionSpeed = v; }, newSpeed,
      SMOOTH_CHANGE);
  Tweens::To(
      *this, [this] { return positionNoise; }, [this](vec3 v) { positionNoise = v; }, noiseOffset, SMOOTH_CHANGE);
}

void CameraNoiseAndShake::StopNoise(bool smooth) {
  // The range has to go too, or StepNoise would draw a new target from it. A running shake is left
  // alone.
  for (vec3* part : {&currentPositionNoise_, &positionNoise, &targetNoise_}) {
    if (smooth)
      Tweens::To(
          *this, [part] { return *part; }, [part](vec3 v) { *part = v; }, vec3(0), SMOOTH_STOP);
    else
      *part = vec3(0);
  }
}
