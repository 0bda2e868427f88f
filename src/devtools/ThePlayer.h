#pragma once
#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "data/player/UserInfo.h"
#include "devtools/Cheats.h"

// Whom the cheats work on: the records of the game that runs. A fault before there is one.
struct ThePlayer {
  static constexpr int MOST = 1'000'000'000;
  static GameData& Game() {
    if (!CurrentGame::gameData || !CurrentGame::User()) throw Cheats::Fault{"no game runs yet"};
    return *CurrentGame::gameData;
  }
  static UserInfo& User() {
    Game();
    return *CurrentGame::User();
  }
  static void Save();  // with the next frame, and online
};
