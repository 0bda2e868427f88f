#pragma once
#include "engine/anim/animator.h"
#include "engine/base/curve.h"
#include "rules/fight/CombatFeedback.h"

// Turns a gladiator's head towards its enemy while it stands, walks or dodges.
class FighterIK : public Component, public FighterGaze {
 public:
  static constexpr float LOOKAT_SPEED = 40;  // of the point that it looks at
  Curve ikVerticalOffset;  // from the squared distance, 1 at 180, to the height above the target, in tens of units
  DESCRIBED_CLASS(FighterIK)

  void SetTarget(Object* target, bool overrideCurrentLookAtPosition) override;
  void ToggleIK(bool on) { weightTarget_ = on ? 1.0f : 0.0f; }

 protected:
  void OnCreate() override;
  void OnEnable() override;
  void OnDisable() override;
  void OnFrame() override;

 private:
  vec3 Ahead() const { return object->Position() + object->Forward() * 5.0f; }
  Ref<Animator> animator_;
  Ref<Object> selectedTarget_;
  vec3 lookAtPosition_{0}, currentLookAtPosition_{0};
  float weightTarget_ = 1, currentWeight_ = 0;
};
