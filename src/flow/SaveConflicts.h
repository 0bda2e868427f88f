#pragma once
#include "engine/world/routine.h"
#include "flow/ChooseWay.h"

class GameFSM;
struct GameData;
struct UserInfo;

// What a check of the two cities, on the device and on the server, has come to.
struct PlayerDataRequest {
  bool saveGameConflictSolved = false;  // false: the server's could not be read, and nothing may be written over it
  bool userWantToOverrideLocalDataWithOnlineData = false;
  std::shared_ptr<GameData> serverGameData;
  std::shared_ptr<UserInfo> serverUserInfo;
};

// The two cities of a player, on the device and on the server, where they may be different ones.
class SaveConflicts {
 public:
  explicit SaveConflicts(GameFSM& game) : game_(game) {}

  // The server's city comes from a newer version of the game. This one would lose what it does not know: it neither
  // takes that city nor writes over it.
  static bool NeedsUpdate(const AuthenticateRequest& login);
  Way Choose(bool isSent) const;
  // Brings the server's city, and asks the player where the choice is his.
  Routine OverwriteLocalWithOnlineDataCheck(Way way, std::shared_ptr<PlayerDataRequest> answer);
  // The server's city takes the place of the one on the device; the caller saves it.
  static void DoOverwrite(const UserInfo& onlineUserInfo, std::shared_ptr<GameData> onlineGameData);
  static inline bool isUntouched = false;  // it has come from there, and nobody has entered it yet
  static bool IsAsking();
  static void CloseConflictWindows();

 private:
  bool IsSameCity(const AuthenticateRequest& login) const;
  Routine GetDataFromUser(Way way, std::shared_ptr<PlayerDataRequest> answer);
  Routine LoadCity(std::shared_ptr<PlayerDataRequest> answer);
  GameFSM& game_;
};
