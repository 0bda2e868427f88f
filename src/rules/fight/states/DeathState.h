#pragma once
#include "data/enums/AttackTypes.h"
#include "rules/fight/states/CommonFighterState.h"

class QevGridCell;

namespace FighterStates {

// The fighter has fallen. Pushed against a wall it dies there.
class DeathState : public CommonFighterState {
 public:
  struct Entry {
    AbstractFighter* killer = nullptr;
    std::optional<AttackTypes> attackType;
  };
  void Enter(const FSMParameters& parameters) override;
  void OnFrame() override;
  void SetAnimatorDie(int dieAnimation);
  DESCRIBED(DeathState)

 private:
  int FlyOn();
  bool waitingToReachWall_ = false;
};

}  // namespace FighterStates
