/*
 * Gives access to the running game's records and formats the time left on the server's clock. It
 * includes GameData in full because turning it into one of its parts needs the complete type.
 */
#include "data/player/CurrentGame.h"

#include "data/player/GameData.h"
#include "data/player/UserLocalData.h"
#include "data/tasks/Task.h"

std::string CurrentGame::gameVersion;
int CurrentGame::compatibilityVersion = 0;
std::function<DateTime()> CurrentGame::serverClock;
std::function<bool()> CurrentGame::hasServerTime;

CityRecords& CurrentGame::City() { return *gameData; }
RosterRecords& CurrentGame::Roster() { return *gameData; }
BelongingsRecords& CurrentGame::Belongings() { return *gameData; }
PurchaseRecords& CurrentGame::Purchases() { return *gameData; }
MultiplayerRecords& CurrentGame::Multiplayer() { return *gameData; }
ProgressRecords& CurrentGame::Progress() { return *gameData; }
ClanRecords& CurrentGame::Clan() { return *gameData; }

std::string CurrentGame::TimeUntil(DateTime end) { return TimeLeft((end - ServerTime()).TotalSeconds()); }

std::string CurrentGame::TimeLeft(double seconds) {
  // Rounds up, so 0.2 seconds still show as 1, and a time already past shows as 0.
  return Veltrin::TaskManaging::Task::GetFormatedDate(
      float(std::max(0.0, std::ceil(seconds))));  // 0 is when it is over
}

// Null both without a device record and when that record holds no user.
UserInfo* CurrentGame::User() { return userSaveGame ? userSaveGame->user.get() : nullptr; }

std::string CurrentGame::UserId() { return User() ? User()->userID : ""; }
