/*
 * Closes a fighter's step: it resets his points, settles where he faces and reports to the turns
 * manager. After a move, or when asked to face an enemy, Enter gets a cell from the player's tap
 * or from the AI, and OnFrame goes idle once MayAct allows it. Otherwise a routine waits for the
 * animation to come to rest. Exit turns the fighter to a chosen cell and calls EndStep, unless the
 * state was interrupted.
 */
#include "rules/fight/states/EndStepState.h"

#include "rules/fight/AbstractFighter.h"
#include "rules/fight/Arena.h"
#include "rules/fight/ReplayClock.h"
#include "rules/fight/TurnsManager.h"
#include "rules/fight/skills/NewFighterAI.h"

namespace FighterStates {

DESCRIBE(EndStepState) {
  type.Base<CommonFighterState>();
  FIELDS(autoMode);
}

void EndStepState::Enter(const FSMParameters& parameters) {
  CommonFighterState::Enter(parameters);
  AbstractFighter& me = *myOwner;
  ReplayClock::IncrementTickCount("EndStep");
  pointSelected_ = interrupted_ = false;
  selectedPoint_ = {};
  me.MyLifeModule->invulnerable = false;
  me.ResetConsumableStatPoints(StatType::ATTACK_POINTS);
  me.ResetConsumableStatPoints(StatType::MOVEMENT_POINTS);
  if (fsm->GetPreviousState() != &me.movingState && !lookAtNearestEnemy_) {
    EnterDone();
    me.StartRoutine(IdleWhenAnimationEnds());
    return;
  }
  if (autoMode == AUTO_MODE::MANUAL) {
    me.MyGrid->StartSelectingCell(me, 1, {1, 1, 0, 1}, 1, true);
    me.MyGrid->OnCellClicked.Add(this, &EndStepState::HandleOnCellClicked);
    listening_ = true;
  } else {
    AbstractFighter* enemy = me.MyAI->GetPriorityEnemyIfSet();
    if (!enemy || enemy->m_isBanner)
      enemy = me.MyAI->GetNearestEnemyExcludingIgnoredOnes(me.MyArena->GetFightersThatCanBeAttacked(me));
    // With no enemy his own cell is taken, so a point counts as chosen in either case.
    selectedPoint_ = (enemy ? *enemy : me).GetPoint();
    pointSelected_ = true;
  }
  EnterDone();
}

Routine EndStepState::IdleWhenAnimationEnds() {
  // The turn manager's guard ends the step of a fighter whose clip never comes to rest.
  for (;;) {
    co_await EndOfFrame();
    if (myOwner->IsIdle()) break;
  }
  if (fsm->GetCurrentState() == this) myOwner->ChangeStateToIdle();  // else a blow or a skill has taken it elsewhere
}

void EndStepState::OnFrame() {
  if (!interrupted_ && MayAct(autoMode, pointSelected_)) myOwner->ChangeStateToIdle();
}

void EndStepState::HandleOnCellClicked(HexCoord cell) {
  // His own cell gives no direction to face.
  if (cell == myOwner->GetPoint()) return;
  selectedPoint_ = cell;
  pointSelected_ = true;
}

void EndStepState::Exit(FSMState* nextState) {
  CommonFighterState::Exit(nextState);
  AbstractFighter& me = *myOwner;
  me.MyGrid->OnCellClicked.Remove(this, &EndStepState::HandleOnCellClicked);
  listening_ = false;
  if (pointSelected_) {
    vec3 point = QevGrid::GetPosition(selectedPoint_);
    // Puts the point at his own height, so that the direction to it is level.
    point.y = me.object->Position().y;
    me.FighterMovementRotation->LookAtPoint(point, true);
  }
  if (!interrupted_) me.MyArena->TurnsManager->EndStep(&me);
  me.otherFightersDoingActions.clear();
  lookAtNearestEnemy_ = false;
}

void EndStepState::Interrupt(ITurnTarget* who) {
  CommonFighterState::Interrupt(who);
  // The state isn't left here; the flag keeps OnFrame from going idle and Exit from calling
  // EndStep.
  interrupted_ = true;
}

}  // namespace FighterStates
