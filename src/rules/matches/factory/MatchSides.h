#pragma once
#include "data/matches/MatchPlayerInfo.h"

struct GameData;
struct UserInfo;

// Who plays a match: a player with all that counts in a fight, or the computer.
class MatchSides {
 public:
  using Side = std::shared_ptr<MatchPlayerInfo>;
  static Side GetUserInfo(const UserInfo& user, const GameData& userGameData);
  static Side GetPlayerInfo();  // of the running game; nobody's without one
  static Side GetEnemyInfoForAI();
};
