#pragma once
#include "engine/anim/animator.h"
#include "rules/fight/states/CommonFighterState.h"

class SkillScriptableObject;

namespace FighterStates {

// Knocked down until a step of its own side starts.
class GroundedState : public CommonFighterState {
 public:
  std::string hitTriggerName = "hit";
  bool GroundHit = false;  // the body lies on the sand
  bool StandingUp = false;
  void Enter(const FSMParameters& parameters) override;
  void Exit(FSMState* nextState) override;
  void Interrupt(ITurnTarget* who) override;
  void StandUpAndGoToIdle(std::function<void()> callback);
  void ResetIdleAnimation();
  DESCRIBED(GroundedState)

 private:
  void StepStarts(ITurnTarget* target);
  void HitGround();
  void EndFall();
  void AnimationNearEnd(const AnimatorState& state);
  void SkillApplied(AbstractFighter& executer, bool inmediate);
  bool interrupted_ = false;
  bool endsStep_ = false;  // once the body lies there
  std::vector<std::function<void()>> standUpCallbacks_;
};

}  // namespace FighterStates
