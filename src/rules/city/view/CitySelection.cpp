/*
 * Turns taps into changes of the city's state machine and moves the markers drawn around what is
 * chosen. MakeSelection has to run first, as it makes the machine and the markers that the rest
 * works with. The states call DoSelectionTest in their frames, which leads back into them through
 * ChangeState, and their Enter and Exit attach and detach the markers. The outline of a building
 * and the reach of a statue go through AttachBuildingGrid together, so one null takes both away.
 */
#include "rules/city/view/CitySelection.h"

#include "data/player/CurrentGame.h"
#include "engine/base/log.h"
#include "engine/input/input.h"
#include "engine/input/pointer.h"
#include "engine/render/collider.h"
#include "engine/world/world.h"
#include "rules/city/CityScreen.h"
#include "rules/city/grid/CityObstacle.h"
#include "rules/city/grid/GridManager.h"
#include "rules/city/statues/SculptorStatue.h"
#include "rules/city/view/CameraBehaviour.h"

DESCRIBE(CitySelection) { FIELDS(okSound, errorSound, movedSound); }

void CitySelection::MakeSelection() {
  GridManager = World::Get().Find<QevGridManager>();
  // Looked up before the states go to the machine, because their Init copies the camera from here.
  cityCameraBehaviour = CameraBehaviour::Instance;
  if (!GridManager) Log::Error("[ERROR] Grid manager must be in the scene");
  if (!cityCameraBehaviour) Log::Error("[ERROR] A CityCamera must exist in the scene");
  Fsm = FSM::CreateFSM(city_);
  Fsm->AddFSMState({&idleState, &selectBuildingState, &movingState, &selectingObstacleState, &miniGameState});
  // Without a grid the markers are still made, for squares of side 1, so that later Attach calls
  // find them.
  float side = GridManager ? GridManager->squareSize : 1;
  movingArrows = World::Get().Create("MovingArrows", city_.object).Add<MovingBuildingArrows>();
  movingArrows->Setup(*city_.object, side);
  movingGrid = World::Get().Create("MovingGrid", city_.object).Add<MovingBuildingGrid>();
  movingGrid->Setup(*city_.object, side);
  statueGrid = World::Get().Create("StatueGrid", city_.object).Add<MovingBuildingGrid>();
  statueGrid->Setup(*city_.object, side);
  gridProjector = World::Get().Create("GridProjector", city_.object).Add<GridProjector>();
  if (GridManager) {
    gridProjector->squareSize = side;
    gridProjector->origin = GridManager->object->Position();
    gridProjector->columns = GridManager->GetGridSize().x;
    gridProjector->rows = GridManager->GetGridSize().y;
  }
  ShowGridProjector(false);
}

Object* CitySelection::CastEntityWithMouse(int mask) const {
  CameraView* camera = CameraView::Main();
  if (!camera) return nullptr;
  auto hit = Casts::Along(camera->RayThrough(Input::Get().Position()), Casts::FAR, mask);
  return hit ? &hit->GetObject() : nullptr;
}
// Only the ground layer is asked, so a building under the finger does not stop the ray. Without a
// camera or a hit there is no point, and MovingState leaves the building where it was.
std::optional<vec3> CitySelection::CastGround(vec2 pixel) const {
  CameraView* camera = CameraView::Main();
  if (!camera) return std::nullopt;
  auto hit = Casts::Along(camera->RayThrough(pixel), Casts::FAR, GROUND);
  return hit ? std::optional(hit->point) : std::nullopt;
}

// A release that ends a camera drag is no tap, nor is one under a covering page or on the
// interface. False is also the answer when a building or an obstacle was chosen.
bool CitySelection::DoSelectionTest(const Object* currentSelection) {
  CityScreen* screen = CityScreen::current;
  if (screen && (screen->IsCovered() || screen->IsInterfacePressed())) return false;
  bool wasDrag = cityCameraBehaviour && cityCameraBehaviour->ThereWasADrag();
  if (!Input::Get().WasReleased(city_.GetClock()) || wasDrag) return false;
  // The pointer's own target goes first and a ray is cast only without one. GROUND is not in the
  // mask, so bare ground counts as nothing hit and lets go of the selection.
  Object* hit = Pointers::Get().onlyTarget;
  if (!hit) hit = CastEntityWithMouse(BUILDINGS | OBSTACLES);
  if (!hit) {
    GoIdle();
    ShowGridProjector(false);
    return true;
  }
  // A building not yet placed cannot be chosen by a tap. The obstacle already chosen is skipped,
  // so tapping it again does not start its selection anew.
  if (Building* building = hit->Get<Building>(); building && building->IsPlaced()) {
    SelectBuildingManually(*building);
  } else if (auto* obstacle = hit->Get<CityObstacle>();
             obstacle && hit != currentSelection && !CurrentGame::isSpectator) {
    Fsm->ChangeState(&selectingObstacleState, {.obstacle = obstacle});
  }
  return false;
}

void CitySelection::SelectBuildingManually(Building& building) {
  Fsm->ChangeState(&selectBuildingState, {.building = &building});
}
// Asks for the state first, so that a building being moved is not put down by this.
void CitySelection::UnselectBuilding() {
  if (Fsm->GetCurrentState() == &selectBuildingState) GoIdle();
}
void CitySelection::EndSelection() {
  UnselectBuilding();
  if (Fsm->GetCurrentState() == &selectingObstacleState) GoIdle();
}

void CitySelection::AttachBuildingArrows(const Building* building) {
  if (building && building->canMove)
    movingArrows->Attach(*building);
  else
    movingArrows->Detach();
}
void CitySelection::ShowReach(SculptorStatue* statue) {
  if (pointedOut_) pointedOut_->TogglePointedOut(false);
  pointedOut_ = statue;
  if (!statue) return statueGrid->Detach();
  statue->TogglePointedOut(true);
  if (statue->bonusIsGlobal) return;
  glm::ivec2 cells(statue->GetIntersectionSize());
  // The colour has to be set before Attach, which copies it into the colour shown.
  statueGrid->SetOriginalColor(statue->GetStatueRGBColor());
  statueGrid->Attach(*statue->object, cells.x, cells.y, false);
}
void CitySelection::AttachBuildingGrid(Building* building) {
  // The cast gives null for no building and for one that is no statue, and either way the reach
  // shown before goes away.
  ShowReach(dynamic_cast<SculptorStatue*>(building));
  if (building)
    movingGrid->Attach(*building->object, building->xSize, building->ySize,
                       building->category == BuildingCategories::DECORATION);
  else
    movingGrid->Detach();
}
void CitySelection::AttachObstacleGrid(const CityObstacle* obstacle) {
  if (obstacle)
    movingGrid->Attach(*obstacle->object, obstacle->xSize, obstacle->ySize, false);
  else
    movingGrid->Detach();
}
void CitySelection::SetAvailablePlace(bool isFree) {
  movingGrid->SetAvailablePlace(isFree, false);
  statueGrid->SetAvailablePlace(isFree, false);
}
void CitySelection::ShowGridProjector(bool on) { gridProjector->object->SetActive(on); }

// MovingState switches them off while it carries a building and on again in its Exit.
void CitySelection::ToggleObstaclesColliders(bool on) {
  for (Object* obstacle : World::Get().FindAllByTag("CityObstacle"))
    if (auto* box = obstacle->Get<BoxCollider>()) box->SetEnabled(on);
}
