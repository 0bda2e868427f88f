#pragma once
#include "rules/city/Building.h"
#include "rules/city/grid/GridManager.h"
#include "rules/city/view/CityStates.h"
#include "rules/city/view/MovingBuildingArrows.h"
#include "rules/city/view/MovingBuildingGrid.h"

class CityObstacle;
class SculptorStatue;

// What is chosen in the city and what is moved: the states, the taps that change them, and what is drawn around it.
class CitySelection {
 public:
  explicit CitySelection(Component& city) : city_(city) {}

  static constexpr int GROUND = 1 << 8, BUILDINGS = 1 << 9, OBSTACLES = 1 << 10;  // layers, as masks

  AssetRef<SoundClip> okSound, errorSound, movedSound;  // of what is moved

  CityStates::IdleState idleState;
  CityStates::SelectBuilding selectBuildingState;
  CityStates::MovingState movingState;
  CityStates::SelectingObstacle selectingObstacleState;
  CityStates::MiniGameState miniGameState;
  Ref<FSM> Fsm;
  Ref<QevGridManager> GridManager;
  Ref<CameraBehaviour> cityCameraBehaviour;

  Event<Building&> OnSelectedBuilding;
  Event<Building&, bool> OnUnselectedBuilding;  // whether it is moved now
  Event<CityObstacle&> OnSelectedObstacle, OnUnselectedObstacle;
  DESCRIBED(CitySelection)

  // Of the states: what a tap in this frame changes. True when a tap on the ground let go of everything.
  bool DoSelectionTest(const Object* currentSelection);
  Object* CastEntityWithMouse(int mask) const;
  std::optional<vec3> CastGround(vec2 pixel) const;
  void SelectBuildingManually(Building& building);
  void UnselectBuilding();
  void EndSelection();  // also of an obstacle; what is carried stays in the hand
  bool IsPlacing() const { return Fsm && Fsm->GetCurrentState() == &movingState; }
  bool IsIdle() const { return Fsm && Fsm->GetCurrentState() == &idleState; }
  void GoIdle() { Fsm->ChangeState(&idleState); }

  void AttachBuildingArrows(const Building* building);  // none: takes them away
  void AttachBuildingGrid(Building* building);
  void AttachObstacleGrid(const CityObstacle* obstacle);
  void SetAvailablePlace(bool isFree);
  void ShowGridProjector(bool on);
  void ToggleObstaclesColliders(bool on);

  void MakeSelection();  // when the city is made, with its grid

 private:
  void ShowReach(SculptorStatue* statue);
  Component& city_;
  Ref<MovingBuildingArrows> movingArrows;
  Ref<MovingBuildingGrid> movingGrid, statueGrid;  // of a building; and how far a statue reaches
  Ref<SculptorStatue> pointedOut_;
  Ref<GridProjector> gridProjector;
};
