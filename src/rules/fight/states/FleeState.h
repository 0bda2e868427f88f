/*
 * Declares the state in which a fighter picks a cell to flee to before he moves there.
 */
#pragma once
#include "rules/fight/AttackResult.h"
#include "rules/fight/states/CommonFighterState.h"

namespace FighterStates {

// An attack lets the fighter move away from danger.
class FleeState : public CommonFighterState {
 public:
  struct Entry {
    // Must be set and hold at least one flee point; otherwise Enter logs an error and ends the
    // step.
    AttackResultPtr attackResult;
  };
  AUTO_MODE autoMode = AUTO_MODE::MANUAL;
  void Enter(const FSMParameters& parameters) override;
  void OnFrame() override;
  void Exit(FSMState* nextState) override;
  bool IsWaitingForPlayer() const override { return listening_; }
  void HandleOnCellClicked(HexCoord point);
  DESCRIBED(FleeState)

 private:
  // Means something only while pointSelected_ is true; Enter clears the flag but not the point.
  HexCoord selectedPoint_;
  bool pointSelected_ = false;
  bool listening_ = false;
};

}  // namespace FighterStates
