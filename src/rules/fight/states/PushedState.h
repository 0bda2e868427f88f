#pragma once
#include "rules/fight/AttackResult.h"
#include "rules/fight/QevGridCell.h"
#include "rules/fight/states/CommonFighterState.h"

namespace FighterStates {

// Thrown back by a hit, through whatever lies on the way.
class PushedState : public CommonFighterState {
 public:
  struct Entry {
    AttackResultPtr attackResult;
    float pushAngle = 0;
    bool avoidRotation = false;
    std::optional<HexCoord> targetCell;  // else the attack's own
  };
  AttackResultPtr LastAttackResult;  // pushedCells is the real length by now
  void Enter(const FSMParameters& parameters) override;
  void OnFrame() override;
  void Exit(FSMState* nextState) override;
  void Interrupt(ITurnTarget* who) override;
  DESCRIBED(PushedState)

 private:
  void CellChanged(HexCoord previous);
  void Arrived();
  void Bounce(HexCoord previousPoint);
  void StartLeg(vec3 target);
  void MoveReservation(QevGridCell* to);
  void Fall();
  void ChangeState();
  Ref<QevGridCell> targetCell_;
  HexCoord currentPoint_;
  vec3 targetPosition_{0};
  vec3 legStart_{0};
  float pushedTime_ = 0;
  float pushAngle_ = 0;
  bool usesDodgeCurve_ = false;
  bool hasBounced_ = false;
};

}  // namespace FighterStates
