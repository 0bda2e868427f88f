#pragma once
#include "engine/anim/animator.h"
#include "rules/fight/states/CommonFighterState.h"

class SkillScriptableObject;

namespace FighterStates {

// Knocked down until a step of its own side starts.
class GroundedState : public CommonFighterState {
 public:
  static constexpr float LONGEST_FALL = 2;
  std::string hitTriggerName = "hit";
  bool GroundHit = false;  // the body lies on the sand
  bool StandingUp = false;
  void Enter(const FSMParameters& parameters) override;
  void OnFrame() override;
  void Exit(FSMState* nextState) override;
  void Interrupt(ITurnTarget* who) override;
  void StandUpAndGoToIdle(std::function<void()> callback);
  void ResetIdleAnimation();
  DESCRIBED(GroundedState)

 private:
  void StepStarts(ITurnTarget* target);
  void HitGround();
  void AnimationNearEnd(const AnimatorState& state);
  void SkillApplied(AbstractFighter& executer, bool inmediate);
  bool interrupted_ = false;
  std::vector<std::function<void()>> standUpCallbacks_;
};

}  // namespace FighterStates
