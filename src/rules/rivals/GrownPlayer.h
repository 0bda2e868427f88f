#pragma once
#include "engine/standard.h"

struct GameData;
struct MultiplayerEventData;
struct PlayerProfile;
struct UserInfo;

// The game of somebody who has played for long enough: saves, windows and fights take it for a player's own. The same
// seed gives the same player, whoever else's game runs. Main thread only.
struct GrownPlayer {
  std::shared_ptr<GameData> game;
  std::shared_ptr<UserInfo> user;

  static GrownPlayer Make(int cityLevel, uint32_t seed);  // from 0
  static GrownPlayer Make(const PlayerProfile& rival);    // as strong as the server says, with a defence in the league
  static MultiplayerEventData DefenceOf(const GameData& game, const std::string& eventId);  // his three best
};
