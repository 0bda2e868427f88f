#pragma once
#include "core/FSM.h"

class Building;
class CameraBehaviour;
class CityManager;
class CityObstacle;
class Collider;

// What a tap means in the city: the states of its machine.
namespace CityStates {
class CommonCityState : public FSM::FSMState {
 public:
  void Init() override;

 protected:
  Ref<CityManager> myOwner;
  Ref<CameraBehaviour> cityCameraBehaviour;
};

class IdleState : public CommonCityState {
 public:
  void Enter(const FSMParameters& parameters) override;
  void OnFrame() override;
};

// A building is chosen: it can be dragged, and its buttons float over it.
class SelectBuilding : public CommonCityState {
 public:
  struct Entry {
    Building* building = nullptr;
  };
  Ref<Building> SelectedBuilding;
  SelectBuilding() { recursiveState = true; }  // a tap on another building chooses that one
  void Enter(const FSMParameters& parameters) override;
  void OnFrame() override;
  void Exit(FSMState* nextState) override;

 private:
  void CollectFrom(Building& building);
};

// A building follows the finger. Leaving the state puts it down, and begins to build a new one.
class MovingState : public CommonCityState {
 public:
  struct Entry {
    Building* building = nullptr;
  };
  Ref<Building> SelectedBuilding;
  void Enter(const FSMParameters& parameters) override;
  void OnFrame() override;
  void Exit(FSMState* nextState) override;

 private:
  bool CanBePlacedTest();
  void MoveCameraIfPlacedOutisde(bool immediate);
  void Follow();
  void ShowPlaceButtons(bool fits);
  void OkButtonClicked();
  void NoButtonClicked();
  void RemoveBuilding();
  void TakeBack();
  void PutDown(Building& building);
  void Release();
  void LetOthersRest();
  vec3 oldPosition{0};
  std::vector<Ref<Collider>> resting_;
  bool buttonTouched = false;
  int finger_ = 0;  // that moves it
  bool wasHeld_ = false, isCarried_ = false;
};

class SelectingObstacle : public CommonCityState {
 public:
  struct Entry {
    CityObstacle* obstacle = nullptr;
  };
  Ref<CityObstacle> currentObstacle;
  void Enter(const FSMParameters& parameters) override;
  void OnFrame() override;
  void Exit(FSMState* nextState) override;
};

// The city waits while a game is played over it.
class MiniGameState : public CommonCityState {};
}  // namespace CityStates
