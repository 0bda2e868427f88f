/*
 * Sets a false server clock to the day before, the day of and the day after the last present, and
 * checks when a new one is due.
 */
#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "rules/rewards/daily/DailyRewardManager.h"

namespace {
// A clock that is set back brings no other present, and ends no streak.
TEST(DailyTest, EachLaterDayBringsAPresent) {
  // Static, so that the lambda below can read it without a capture.
  static DateTime now;
  CurrentGame::serverClock = [] { return now; };
  CurrentGame::gameData = std::make_shared<GameData>();
  GameData& game = *CurrentGame::gameData;
  const DateTime today(2026, 1, 1);
  now = today;
  game.lastDailyCollectIndex = 3;
  game.dailyConsecutiveDaysAccumulated = 3;
  game.UpdateDateFromDailyReward();
  for (int day : {-1, 0, 1}) {
    now = today.AddDays(day);
    game.CountDay(now);
    EXPECT_EQ(DailyRewardManager::ThereIsNewReward(), day > 0) << day;
    EXPECT_TRUE(DailyRewardManager::IsConsecutiveDay()) << day;
  }
  // The clock is global, and later tests would go on reading this one.
  CurrentGame::serverClock = nullptr;
}
}  // namespace
