/*
 * Declares the state that moves a fighter to a chosen cell and decides what he does on arrival.
 */
#pragma once
#include "rules/fight/skills/SerializableAction.h"
#include "rules/fight/states/CommonFighterState.h"

class ActionController;

namespace FighterStates {

// A voluntary move: an ordinary walk, one past an enemy, or a forced one.
class MovingState : public CommonFighterState {
 public:
  struct Entry {
    HexCoord selectedPoint;
    // force makes the move happen even when the target is the fighter's own cell, and it takes
    // precedence over a run through an enemy.
    bool force = false, flee = false;
  };
  std::shared_ptr<SerializableMovementAction> defaultMovementSkill;
  std::shared_ptr<SerializableMovementAction> moveThroughSkill;
  std::shared_ptr<SerializableAction> forcedMovementSkill;
  // Longest time that a started action may take, added up from the fighter's Step, before OnFrame
  // ends the move.
  float securityTime = 7;
  bool IsFlee = false;
  void Enter(const FSMParameters& parameters) override;
  void OnFrame() override;
  void Exit(FSMState* nextState) override;
  void Interrupt(ITurnTarget* who) override;
  // The first two arguments being true together means that nothing is to be done yet.
  void WhatToDoWhenPathEnds(bool enoughMovementPoints, bool path, bool interrupted);
  AbstractFighter* IsMoveThrough(HexCoord targetPoint);
  ActionController* GetMovingActionController() const;
  DESCRIBED(MovingState)

 private:
  Ref<Component> action_;
  float timeCounter_ = 0;
  bool interrupted_ = false;
};

}  // namespace FighterStates
