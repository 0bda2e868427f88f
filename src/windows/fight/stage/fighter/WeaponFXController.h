#pragma once
#include "engine/render/view.h"

// The light that runs over a weapon when its fighter is about to do something great, and the sparks that leave its end.
// Stands beside the figure that holds it.
class WeaponFXController : public View {
 public:
  bool inLeftHand = false;
  float length = 1.5f;  // from the fist
  std::string targetColor = "fire+2", particleOnHit = "weapon-flash";
  float colorAnimationTime = 0.8f;
  DESCRIBED_CLASS(WeaponFXController)
  void DoColorAnim();
  void StopColorAnim() { passed_ = 1; }
  vec3 GetHitPoint() const;
  void EmitParticleOnHit() const;

 protected:
  void OnFrame() override;
  void Draw(DrawList& list) override;

 private:
  vec3 Along(float share) const;
  float passed_ = 1;  // of the animation
};
