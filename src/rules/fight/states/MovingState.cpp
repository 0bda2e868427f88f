/*
 * Takes the fighter to a cell by one of three actions: a forced move, a run through an enemy or an
 * ordinary walk. Enter picks the action and starts it, and its callback leads to
 * WhatToDoWhenPathEnds, which chooses between another target, an attack, idle and the end of the
 * step. OnFrame watches the time and forces that same ending if the action takes too long. Exit
 * and Interrupt cancel what is still running.
 */
#include "rules/fight/states/MovingState.h"

#include "engine/base/log.h"
#include "rules/fight/AbstractFighter.h"
#include "rules/fight/Arena.h"
#include "rules/fight/SoftOrderSystem.h"
#include "rules/fight/hex/HexKit.h"
#include "rules/fight/skills/MovementActionController.h"
#include "rules/fight/skills/NewFighterAI.h"

namespace FighterStates {

DESCRIBE(MovingState) {
  type.Base<CommonFighterState>();
  FIELDS(defaultMovementSkill, moveThroughSkill, forcedMovementSkill, securityTime);
}

ActionController* MovingState::GetMovingActionController() const {
  return static_cast<ActionController*>(action_.Get());
}

void MovingState::Enter(const FSMParameters& parameters) {
  CommonFighterState::Enter(parameters);
  AbstractFighter& me = *myOwner;
  timeCounter_ = 0;
  interrupted_ = false;
  auto [target, forced, flee] = parameters.Get<Entry>();
  IsFlee = flee;
  // Cleared before the early return below, so that OnFrame and Exit don't meet the action of an
  // earlier move.
  action_ = nullptr;
  // Already there: no action is made, and the end of the path is handled at once, with EnterDone
  // before it because it may change the state.
  if (target == me.GetPoint() && !forced) {
    EnterDone();
    WhatToDoWhenPathEnds(false, false, false);
    return;
  }
  me.ToggleSnapToDesiredPosition(false);
  ActionController* action = nullptr;
  vec3 centre = QevGrid::GetPosition(target);
  ActionController::Context context{.flees = IsFlee};
  AbstractFighter* passed = IsMoveThrough(target);
  if (forced) {
    action = ActionController::CreateNewActionController(forcedMovementSkill, 0, me, &me, centre);
  } else if (passed) {
    action = ActionController::CreateNewActionController(moveThroughSkill, 0, me, passed, centre, context);
  } else {
    auto* walk = ActionController::CreateNewActionController<MovementActionController>(defaultMovementSkill, 0, me, &me,
                                                                                       centre, context);
    // Stored before the start, so the action can already be found through action_ if the callback
    // comes during that call.
    action_ = action = walk;
    if (walk)
      walk->StartExecutingAction([this, walk] {
        if (fsm->GetCurrentState() == this)
          WhatToDoWhenPathEnds(walk->EnoughtMovementPoints, walk->ThereIsPath, walk->Interrupted);
      });
  }
  action_ = action;
  // The walk has been started above with a callback of its own; this start is for the other two
  // kinds.
  if (action && !action->AlreadyStarted)
    action->StartExecutingAction([this, action, passed] {
      // A blow can end a run through an enemy without taking his turn: it goes on, or everybody would wait for him.
      if (fsm->GetCurrentState() == this) WhatToDoWhenPathEnds(false, false, action->Interrupted && !passed);
    });
  me.MovementStarted.Raise(action);
  EnterDone();
}

// Returns the first enemy on the straight line to the target, or null when an ordinary walk should
// be made. An order or a priority point of the AI rules the run out.
AbstractFighter* MovingState::IsMoveThrough(HexCoord target) {
  AbstractFighter& me = *myOwner;
  if (!moveThroughSkill || me.MyAI->HasPriorityPointSelected()) return nullptr;
  auto& orders = me.MyArena->SoftOrderSystem;
  if (orders && orders->HasOrder(me)) return nullptr;
  const QevGridCell* place = me.MyGrid->GetCell(target);
  if (!place || !place->IsAccessible(&me)) return nullptr;  // somebody is being thrown there
  auto path = me.MyGrid->GetAStarPath(me, target, 1);
  // The path must reach the target itself, have at least 3 entries and span no more than 3 cells:
  // a target 4 cells away is walked to, whoever stands between.
  if (!path || path->size() < 3 || path->back().Location != target || HexCoord::Distance(me.GetPoint(), target) > 3)
    return nullptr;
  for (HexCoord c : HexKit::Line(me.GetPoint(), target, false))
    if (QevGridCell* cell = me.MyGrid->GetCell(c))
      if (AbstractFighter* enemy = cell->GetFighterIfAny(!me.IsPlayer(), nullptr, false)) return enemy;
  return nullptr;
}

void MovingState::OnFrame() {
  ActionController* action = GetMovingActionController();
  // The time runs only from the start of the action, and with no action there is nothing to watch.
  if (!action || !action->AlreadyStarted) return;
  timeCounter_ += myOwner->Step();
  if (timeCounter_ < securityTime) return;
  Log::Error("[ERROR] Security counter. Exitting from moving state.");
  // Together with path = false below this rules out another move, so the fighter attacks or his
  // step ends.
  myOwner->ResetConsumableStatPoints(StatType::MOVEMENT_POINTS);
  WhatToDoWhenPathEnds(false, false, false);
}

void MovingState::WhatToDoWhenPathEnds(bool enoughMovementPoints, bool path, bool interrupted) {
  // Both being true leaves everything as it is. The calls that don't come from a walk pass false
  // for both.
  if (enoughMovementPoints && path) return;
  AbstractFighter& me = *myOwner;
  me.ToggleSnapToDesiredPosition(true, QevGrid::GetPosition(me.GetPoint()));
  auto enemies = me.GetEnemiesInRange(true);
  if (interrupted) {
    // In his own turn he stays in this state, and only the event below tells the others that the
    // movement is over.
    if (!me.IsMyTurn()) me.ChangeStateToIdle();
    me.OnMovementEnded.Raise(false, me);
    return;
  }
  if (!me.IsMyTurn()) {  // it has fled, and strikes nobody for it
    me.ChangeStateToIdle();
    me.OnMovementEnded.Raise(false, me);
    return;
  }
  // Read before the state changes, because the event at the end reports what he could do on
  // arrival.
  int attacks = me.GetConsumableStatPoints(StatType::ATTACK_POINTS);
  // Moving on goes before striking. With 1 movement point and a path he selects a target again;
  // with 0 movement points, 1 attack point and an enemy in range he attacks; with neither his step
  // ends.
  if (me.GetConsumableStatPoints(StatType::MOVEMENT_POINTS) > 0 && path)
    me.ChangeStateSelectingTarget();
  else if (attacks > 0 && !enemies.empty())
    ChangeState(&me.fightingState, {.enemies = enemies});
  else
    me.EndStep();
  me.OnMovementEnded.Raise(attacks >= 1 && !enemies.empty(), me);
}

void MovingState::Exit(FSMState* nextState) {
  CommonFighterState::Exit(nextState);
  // A finished action is left alone; one still running when the state is left, for instance by a
  // push, is cancelled.
  if (ActionController* action = GetMovingActionController(); action && !action->HasFinished()) action->CancelAction();
}

void MovingState::Interrupt(ITurnTarget* who) {
  CommonFighterState::Interrupt(who);
  // A second interruption of the same move does nothing, as the action has been cancelled already.
  if (std::exchange(interrupted_, true)) return;
  if (ActionController* action = GetMovingActionController()) {
    action->CancelAction();
    action->ClearCallback();
  }
}

}  // namespace FighterStates
