#pragma once
#include "flow/ChooseWay.h"
#include "flow/states/GameState.h"

struct PlayerDataRequest;

// Signs the player in and brings the city on the device and the one on the server together. Without a connection the
// start goes on: this step never forbids to play.
class OnlineInitState : public CommonInitializationState {
 public:
  void Enter(const FSMParameters& parameters) override;
  void Exit(FSMState* nextState) override;
  void Interrupt() override;

 private:
  Routine OnlineInitialization();
  Routine SignIn();
  Routine AskAgain();  // the server who plays
  Routine CheckInternetConnection();
  Routine Authenticate();
  Routine EnterCityOnDevice();
  Routine ChooseCity();
  void OpenSyncWindowIfNeeded();
  Routine TakeOnlineCity(std::shared_ptr<PlayerDataRequest> online);
  Routine WaitForDevice();
  static void KeepOwnCity();
  void TakeStanding();
  void TakeRecord();

  bool internetAvailable = false;
  Way way_ = Way::Offline;
  RoutineHandle running_;
};
