#pragma once
#include "flow/states/GameState.h"

// The staff opens a player's city on this device: signs in, keeps the player out while it may change something, and
// starts anew with his game in place of the device's own.
class OnlineInitForMaintenanceState : public CommonInitializationState {
 public:
  struct Entry {
    std::string userId;       // none: the staff's own sign-in is tried, and nothing else happens
    std::string sceneToLoad;  // none: this one stays
  };
  // What whoever waits for it may show.
  static inline bool initSuccess = false, initFailed = false;
  static inline std::string initFailedMessage;

  OnlineInitForMaintenanceState() { recursiveState = true; }  // it may be tried again
  void Enter(const FSMParameters& parameters) override;
  void Interrupt() override;
  // Sends the city back, lets the player in again and ends the game.
  Routine MaintenanceOnlineLogout();

 private:
  Routine MaintenanceOnlineInitialization(Entry wish);
  Routine OpenCity(std::string player);
  void Fail(const std::string& message);
  RoutineHandle running_;
};
