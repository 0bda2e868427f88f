#pragma once
#include "flow/states/GameState.h"

// Signs the player in and brings the city on the device and the one on the server together. Without a connection the
// start goes on at once: this step never forbids to play.
class OnlineInitState : public CommonInitializationState {
 public:
  static constexpr int PROGRESS_STEPS = 4;
  void Enter(const FSMParameters& parameters) override;
  void Exit(FSMState* nextState) override;
  void Interrupt() override;
  // Asks the server once more who may play; for whoever waits before closed gates.
  Routine AskAgain();

 private:
  Routine OnlineInitialization();
  Routine SignIn();
  Routine CheckInternetConnection();
  Routine Authenticate();
  Routine EnterCityOnDevice();
  Routine ChooseCity();
  Routine WaitForDevice();
  void CoverWhenSlow();
  static void KeepOwnCity();
  void TakeStanding();
  void TakeRecord();
  void Finish();

  bool internetAvailable = false;
  bool isCityReplaced_ = false;
  RoutineHandle running_, slow_;
};
