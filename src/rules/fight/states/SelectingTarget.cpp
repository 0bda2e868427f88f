/*
 * Decides where a fighter goes in one step, then hands him on to movingState or fightingState, or
 * ends the step. Enter takes the point from the first source that applies: a manual location, the
 * player's clicks on the grid, the point given on entry, or the AI's choice. The result rests in
 * selectedPoint_ and pointSelected_, and OnFrame acts on it once MayAct agrees. Grid handlers are
 * in place only while listening_ is true, and Exit removes them if no click has done so.
 */
#include "rules/fight/states/SelectingTarget.h"

#include "rules/fight/AbstractFighter.h"
#include "rules/fight/Arena.h"
#include "rules/fight/TurnsManager.h"
#include "rules/fight/skills/NewFighterAI.h"

namespace FighterStates {

DESCRIBE(SelectingTarget) {
  type.Base<CommonFighterState>();
  FIELDS(autoMode);
}

void SelectingTarget::Enter(const FSMParameters& parameters) {
  CommonFighterState::Enter(parameters);
  AbstractFighter& me = *myOwner;
  selectedPoint_ = {};
  pointSelected_ = false;
  auto enemies = me.MyArena->GetFighters(!me.IsPlayer());
  int M = me.GetConsumableStatPoints(StatType::MOVEMENT_POINTS),
      A = me.GetConsumableStatPoints(StatType::ATTACK_POINTS);
  // Points of one kind are enough: with 0 movement and 1 attack he goes on, since he may strike
  // from where he stands.
  if ((M < 1 && A < 1) || enemies.empty()) {
    EnterDone();
    me.EndStep();
    return;
  }
  int cost = int(me.GetStatValue(StatType::NEAR_ENEMY_MOVEMENT_COST));
  if (manualLocation_) {
    // The exchange empties manualLocation_, so it serves this one entry.
    selectedPoint_ = *std::exchange(manualLocation_, std::nullopt);
    pointSelected_ = true;
    me.SetSelectedEnemy(nullptr);
    return;  // a scripted entry counts no tick
  }
  if (autoMode == AUTO_MODE::MANUAL) {
    ListenToGrid(enemies, M, cost);
  } else if (auto given = parameters.Get<Entry>().selectedPoint) {
    selectedPoint_ = *given;
    pointSelected_ = true;
  } else {
    const int turn = me.MyArena->TurnsManager->TurnCounter;
    // One turn may bring several entries, so the count rises only when TurnCounter differs from
    // the last one seen. Starting lastTurn_ at -1 makes turn 0 count too.
    if (std::exchange(lastTurn_, turn) != turn) ++turnsWithoutBlow_;
    auto choice = HasLostPatience() && A > 0 ? me.MyAI->GetTargetCellDespiteDanger(M, cost)
                                             : me.MyAI->GetTargetCell(M, cost, A == 0, false);
    // No choice and a perfect location end alike: he stays where he is and fights if somebody is
    // in reach.
    if (!choice || choice->perfectLocation) {
      EnterDone();
      GoToFightingIfPossible(A);
      return;
    }
    selectedPoint_ = choice->selectedPoint;
    pointSelected_ = true;
    me.SetSelectedEnemy(choice->favouriteEnemy);
  }
  EnterDone();
}

// With somebody in a corner whom he dares not approach. Then he goes there for the rest of the fight.
bool SelectingTarget::HasLostPatience() const {
  // The comparison is strict: a count of 6 still keeps him careful, 7 does not.
  constexpr int MOST_TURNS_WITHOUT_BLOW = 6;
  return turnsWithoutBlow_ > MOST_TURNS_WITHOUT_BLOW;
}

// Resets the count only while patience holds. At 4 a blow brings it back to 0; at 7 it stays,
// which keeps HasLostPatience true from then on.
void SelectingTarget::NoteBlow() {
  if (!HasLostPatience()) turnsWithoutBlow_ = 0;
}

void SelectingTarget::ListenToGrid(const std::vector<AbstractFighter*>& enemies, int movementPoints, int cost) {
  QevGrid& grid = *myOwner->MyGrid;
  grid.StartSelectingCell(*myOwner, movementPoints, {0, 0.5f, 0, 0.5f}, cost, false);
  grid.OnCellClicked.Add(this, &SelectingTarget::HandleOnCellClicked);
  grid.StartSelectingEnemies(enemies);
  grid.OnEnemyCellClicked.Add(this, &SelectingTarget::HandleOnEnemyCellClicked);
  listening_ = true;
}

// Has to undo each Add of ListenToGrid, with the same event and method, or a later click would
// still reach this state.
void SelectingTarget::UnsuscribeFromGrid() {
  QevGrid& grid = *myOwner->MyGrid;
  grid.OnCellClicked.Remove(this, &SelectingTarget::HandleOnCellClicked);
  grid.OnEnemyCellClicked.Remove(this, &SelectingTarget::HandleOnEnemyCellClicked);
  grid.ClearColor();
  listening_ = false;
}

void SelectingTarget::OnFrame() {
  if (MayAct(autoMode, pointSelected_)) GoToMoving(selectedPoint_);
}

void SelectingTarget::HandleOnCellClicked(HexCoord cell) {
  // The handlers go first, so one click is taken and no more. A click on his own cell means
  // staying, which ends the step.
  UnsuscribeFromGrid();
  selectedPoint_ = cell;
  pointSelected_ = true;
  if (cell == myOwner->GetPoint()) myOwner->EndStep();
}

void SelectingTarget::HandleOnEnemyCellClicked(HexCoord cell) {
  UnsuscribeFromGrid();
  selectedPoint_ = cell;
  pointSelected_ = true;
  // An enemy in reach is fought at once. Otherwise the cell stays selected and OnFrame passes it
  // to movingState.
  for (AbstractFighter* enemy : myOwner->GetEnemiesInRange(true))
    if (enemy->GetPoint() == cell) {
      ChangeState(&myOwner->fightingState, {.enemies = {enemy}});
      return;
    }
}

void SelectingTarget::GoToMoving(HexCoord point) {
  if (myOwner->SkipMyTurn())
    myOwner->EndStep();
  else
    ChangeState(&myOwner->movingState, {.selectedPoint = point});
}

void SelectingTarget::GoToFightingIfPossible(int attackPoints) {
  std::vector<AbstractFighter*> enemies;
  // Without attack points the list stays empty, and the step ends below.
  if (attackPoints >= 1) enemies = myOwner->GetEnemiesInRange(true);
  if (enemies.empty() || myOwner->SkipMyTurn())
    myOwner->EndStep();
  else
    ChangeState(&myOwner->fightingState, {.enemies = enemies});
}

void SelectingTarget::Exit(FSMState* nextState) {
  CommonFighterState::Exit(nextState);
  // After a click the handlers are gone already, and the flag spares a second removal.
  if (listening_) UnsuscribeFromGrid();
  if (nextState == &myOwner->movingState || nextState == &myOwner->fightingState)
    myOwner->DidSomethingOnLastTurnStep = true;
  selectedPoint_ = {};
}

}  // namespace FighterStates
