#pragma once
#include "rules/fight/states/CommonFighterState.h"

namespace FighterStates {

// The end of a step: after a move the fighter chooses where to face, then reports to the turn manager.
class EndStepState : public CommonFighterState {
 public:
  AUTO_MODE autoMode = AUTO_MODE::MANUAL;
  void Enter(const FSMParameters& parameters) override;
  void OnFrame() override;
  void Exit(FSMState* nextState) override;
  void Interrupt(ITurnTarget* who) override;
  bool IsWaitingForPlayer() const override { return listening_; }
  // The next end of step faces an enemy even without a move.
  void VolatilLookAtNearestEnemy() { lookAtNearestEnemy_ = true; }
  void HandleOnCellClicked(HexCoord cell);
  DESCRIBED(EndStepState)

 private:
  Routine IdleWhenAnimationEnds();
  HexCoord selectedPoint_;
  bool pointSelected_ = false;
  bool interrupted_ = false;
  bool listening_ = false;
  bool lookAtNearestEnemy_ = false;
};

}  // namespace FighterStates
