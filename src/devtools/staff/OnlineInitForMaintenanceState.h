#pragma once
#include "devtools/staff/PlayerRecords.h"

// The way to a player's city for the staff, one answer of the server after the other. The game that runs goes on
// meanwhile: it is left only when all is here.
struct OnlineInitForMaintenanceState : std::enable_shared_from_this<OnlineInitForMaintenanceState> {
  // How the latest one went; neither while it lasts.
  static inline bool initSuccess = false, initFailed = false;
  static inline std::string initFailedMessage;

  std::string userId;
  bool mayChange = false;  // the player has to wait meanwhile
  std::function<void(PlayerRecords)> then;
  void Enter();
  static bool IsRunning() { return !latest_.expired(); }

 private:
  void GetLastSeen(const std::string& name, DateTime lastSeen);
  void AdminGetGameData();
  std::function<void()> Fails(const std::string& message);
  static inline std::weak_ptr<OnlineInitForMaintenanceState> latest_;
};
