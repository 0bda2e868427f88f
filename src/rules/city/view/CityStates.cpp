/*
 * Holds what the city does on entering, during and on leaving the idle state and the states of a
 * chosen building or obstacle. Each OnFrame passes the tap on to CitySelection::DoSelectionTest,
 * which may change the state. Enter attaches the markers and raises the event of selection, and
 * Exit undoes both, so views that listen have to expect the pair. A building that starts to move
 * is handed on to MovingState.
 */
#include "rules/city/view/CityStates.h"

#include "core/sound/SoundManager.h"
#include "core/texts/VeltrinLocalization.h"
#include "data/player/CityRecords.h"
#include "data/player/CurrentGame.h"
#include "engine/base/log.h"
#include "rules/city/CityManager.h"
#include "rules/city/CityScreen.h"
#include "rules/city/buildings/ProductionBuilding.h"
#include "rules/city/grid/CityObstacle.h"
#include "rules/city/view/CameraBehaviour.h"

namespace CityStates {
namespace {
void IgnoreClicks() {
  if (CityScreen::current) CityScreen::current->IgnoreClicks();
}
}  // namespace

// The machine has to belong to a CityManager. The camera is copied once, so it must be known to
// the selection by now.
void CommonCityState::Init() {
  myOwner = dynamic_cast<CityManager*>(owner);
  cityCameraBehaviour = myOwner->selection.cityCameraBehaviour;
}

void IdleState::Enter(const FSMParameters&) {
  IgnoreClicks();
  myOwner->selection.ShowGridProjector(false);
}
void IdleState::OnFrame() { myOwner->selection.DoSelectionTest(nullptr); }

void SelectBuilding::Enter(const FSMParameters& given) {
  SelectedBuilding = given.Get<Entry>().building;
  if (!SelectedBuilding) return Log::Error("[ERROR] You must assign a parameter 'building' when chaning to this state");
  Building& building = *SelectedBuilding;
  building.ToggleSelected(true);
  if (fsm->GetCurrentState() != this) return;  // what was done here has opened a page of its own
  // The sound belongs to the event: with nobody listening, neither comes.
  if (myOwner->selection.OnSelectedBuilding.HasHandlers()) {
    myOwner->selection.OnSelectedBuilding.Raise(building);
    SoundManager::PlayUI(building.selectedSound);
  }
  // A spectator can choose a building, but neither collects from it nor gets the arrows and the
  // outline to move it.
  if (!CurrentGame::isSpectator) {
    CollectFrom(building);
    myOwner->selection.AttachBuildingArrows(&building);
    myOwner->selection.AttachBuildingGrid(&building);
  }
  if (building.category == BuildingCategories::DECORATION) myOwner->selection.ShowGridProjector(true);
}

// Choosing a production building also empties it. With full warehouses nothing is collected and
// the player is told why.
void SelectBuilding::CollectFrom(Building& building) {
  ProductionBuilding* works = building.GetProduction();
  if (!works) return;
  if (!works->AreWarehousesFilled()) return works->CollectResources("Building Selected");
  if (CityScreen::current) CityScreen::current->ShowError(works->TellFilled());
}

void SelectBuilding::OnFrame() {
  if (!CurrentGame::isSpectator) {
    if (!SelectedBuilding || !cityCameraBehaviour) return myOwner->selection.GoIdle();
    if (CityScreen::current && CityScreen::current->IsCovered()) return;
    // While the finger lies on the building the camera must not take the drag, or the view would
    // move instead of the building.
    cityCameraBehaviour->ToggleDrag(!SelectedBuilding->IsPressed());
    if (SelectedBuilding->IsMoving()) {
      Building& building = *SelectedBuilding;
      // Its squares are given up before the move, so they are free for the building itself.
      // MovingState::PutDown takes squares for it again.
      myOwner->selection.GridManager->RemoveObjectFromGrid(*building.object, vec2(building.Cells()));
      return ChangeState(&myOwner->selection.movingState, {.building = &building});
    }
  }
  myOwner->selection.DoSelectionTest(SelectedBuilding ? SelectedBuilding->object : nullptr);
}

void SelectBuilding::Exit(FSMState* next) {
  myOwner->selection.AttachBuildingArrows(nullptr);
  myOwner->selection.AttachBuildingGrid(nullptr);
  if (!SelectedBuilding) return;
  // Listeners are told whether the building is only passing into the hand. In that case it stays
  // selected and the camera's drag stays as it is, since MovingState takes care of both.
  bool toMoving = next == &myOwner->selection.movingState;
  myOwner->selection.OnUnselectedBuilding.Raise(*SelectedBuilding, toMoving);
  // What is dragged goes on being dragged.
  if (!toMoving) SelectedBuilding->ToggleSelected(false);
  if (cityCameraBehaviour && !toMoving) cityCameraBehaviour->ToggleDrag(true);
}

void SelectingObstacle::Enter(const FSMParameters& given) {
  currentObstacle = given.Get<Entry>().obstacle;
  if (!currentObstacle) return Log::Error("[ERROR] You must assign a parameter 'obstacle' when chaning to this state");
  // An obstacle already removed in the player's records cannot be chosen, even if its object still
  // stands there.
  if (CurrentGame::gameData && CurrentGame::City().IsObstacleRemoved(currentObstacle->GetId()))
    return myOwner->selection.GoIdle();
  currentObstacle->SelectionAnimation();
  myOwner->selection.AttachObstacleGrid(currentObstacle);
  myOwner->selection.OnSelectedObstacle.Raise(*currentObstacle);
}
void SelectingObstacle::OnFrame() {
  // The obstacle itself is passed along, so a second tap on it changes nothing.
  if (currentObstacle) myOwner->selection.DoSelectionTest(currentObstacle->object);
}
void SelectingObstacle::Exit(FSMState*) {
  myOwner->selection.AttachObstacleGrid(nullptr);
  if (currentObstacle) myOwner->selection.OnUnselectedObstacle.Raise(*currentObstacle);
}
}  // namespace CityStates
