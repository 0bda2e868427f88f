#pragma once
#include "engine/base/curve.h"
#include "engine/base/random.h"
#include "engine/world/component.h"

// By how much a camera is off its place: an idle drift, and the shakes that blows ask for. It never moves the camera
// itself; whoever does adds this.
class CameraNoiseAndShake : public Component {
 public:
  vec3 positionNoise{0};  // how far it drifts
  float noisePositionSpeed = 0.3f;
  Curve noisePositionCurve;    // from the cosine between the way ahead and the present place to a share of the speed
  bool useLocalSpace = false;  // the camera's own directions
  DESCRIBED_CLASS(CameraNoiseAndShake)

  // Of the main camera; without one nothing happens.
  static void ShakeMain(float time, float force, vec3 movement);
  void Shake(float time, float force, vec3 movement);  // in place of the one that runs
  vec3 GetCurrentNoiseAndShake() const { return noiseAndShakePosition_; }
  void ChangeNoiseOptions(float newSpeed, vec3 noiseOffset, bool smoothChange);
  void StopNoise(bool smooth);

 protected:
  void OnFrame() override;

 private:
  vec3 DrawWithin(vec3 range);
  void StepShake(float step);
  void StepNoise(float step);

  vec3 currentPositionNoise_{0}, targetNoise_{0};
  vec3 currentShakePosition_{0}, targetShakePosition_{0}, originalTargetShake_{0};
  float shakeSpeed_ = 0;
  float shakeTime_ = 0;
  vec3 noiseAndShakePosition_{0};
};
