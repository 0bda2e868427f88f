#pragma once
#include "rules/fight/states/CommonFighterState.h"

class QevGridCell;

namespace FighterStates {

// The fighter has fallen. Pushed against a wall it dies there.
class DeathState : public CommonFighterState {
 public:
  void Enter(const FSMParameters& parameters) override;
  void OnFrame() override;
  void SetAnimatorDie(int dieAnimation);
  DESCRIBED(DeathState)

 private:
  int FindWall();
  bool waitingToReachWall_ = false;
};

}  // namespace FighterStates
