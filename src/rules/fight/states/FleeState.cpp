/*
 * Turns the flee points of an attack result into movement points and waits for a cell, clicked by
 * the player or picked by the AI. OnFrame then passes that cell to movingState with the flee flag
 * set. Without flee points or without a cell the step ends straight from Enter.
 */
#include "rules/fight/states/FleeState.h"

#include "engine/base/log.h"
#include "rules/fight/AbstractFighter.h"
#include "rules/fight/skills/NewFighterAI.h"

namespace FighterStates {

DESCRIBE(FleeState) {
  type.Base<CommonFighterState>();
  FIELDS(autoMode);
}

void FleeState::Enter(const FSMParameters& parameters) {
  CommonFighterState::Enter(parameters);
  AbstractFighter& me = *myOwner;
  pointSelected_ = false;
  auto result = parameters.Get<Entry>().attackResult;
  if (!result || result->fleePoints < 1) {
    Log::Error(result ? "[ERROR] You shouldn't enter in this state if this fighter doesn't have flee points"
                      : "[ERROR] attackResult key needed in this hashtable");
    EnterDone();
    me.EndStep();  // nothing else would end this flight
    return;
  }
  int points = result->fleePoints;
  // The reset comes first, so that points left from an earlier move aren't added to those of the
  // flight.
  me.ResetConsumableStatPoints(StatType::MOVEMENT_POINTS);
  me.ModifyConsumableStatPoints(StatType::MOVEMENT_POINTS, points);
  if (autoMode == AUTO_MODE::MANUAL) {
    me.MyGrid->StartSelectingCell(me, points, {0, 0.5f, 0, 0.5f}, 1, false);
    me.MyGrid->OnCellClicked.Add(this, &FleeState::HandleOnCellClicked);
    listening_ = true;
  } else if (auto choice = me.MyAI->GetTargetCell(points, 1, true, false)) {
    selectedPoint_ = choice->selectedPoint;
    pointSelected_ = true;
    me.SetSelectedEnemy(choice->favouriteEnemy);
  } else {
    Log::Warning("No available cells for Flee: {0}", me.object->name);
    EnterDone();
    me.EndStep();
    return;
  }
  EnterDone();
}

void FleeState::OnFrame() {
  if (MayAct(autoMode, pointSelected_))
    ChangeState(&myOwner->movingState, {.selectedPoint = selectedPoint_, .flee = true});
}

void FleeState::HandleOnCellClicked(HexCoord point) {
  selectedPoint_ = point;
  pointSelected_ = true;
}

void FleeState::Exit(FSMState* nextState) {
  CommonFighterState::Exit(nextState);
  // Taken off on every exit, though only manual mode adds it; a click after that must not alter
  // the chosen point.
  myOwner->MyGrid->OnCellClicked.Remove(this, &FleeState::HandleOnCellClicked);
  listening_ = false;
}

}  // namespace FighterStates
