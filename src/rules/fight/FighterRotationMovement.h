#pragma once
#include "engine/anim/animator.h"

// Turns a fighter on the spot. Headings end a degree past the twelfths of the circle, so that each lies well inside one
// of the six directions of the grid.
class FighterRotationMovement : public Component {
 public:
  static constexpr float ROTATION_SPEED = 400;  // degrees a second
  bool m_isDummy = false;
  DESCRIBED_CLASS(FighterRotationMovement)

  void LookAtPoint(vec3 point, bool inmediate, std::function<void()> turnFinished = nullptr);
  void RotateInmediately();
  void FixRotation(vec3 direction);
  void Interrupt() { onFinishLookAt_ = nullptr; }  // the turn goes on, its callback is forgotten
  Animator* GetAnimator() const { return Get<Animator>(); }

 protected:
  void OnFrame() override;

 private:
  void Finish();
  void SetStepping(bool on);
  vec3 lookAtPoint_{0};
  bool turning_ = false;
  bool stepping_ = false;  // it has set the animator's "move", which a walk may have set as well
  std::function<void()> onFinishLookAt_;
};

// The shortest turn from one rotation towards another, at most so many degrees.
quat RotateTowards(quat from, quat to, float degrees);
vec3 MoveTowards(vec3 from, vec3 to, float distance);
float AngleBetween(vec3 a, vec3 b);  // degrees
