#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "rules/rewards/daily/DailyRewardManager.h"

namespace {
// A clock that was wrong for a while neither stops the presents nor ends their streak.
TEST(DailyTest, PresentsGoOnAfterAWrongClock) {
  for (int wrong : {-1, 400}) {
    SCOPED_TRACE(wrong);
    static DateTime now;
    CurrentGame::serverClock = [] { return now; };
    CurrentGame::gameData = std::make_shared<GameData>();
    GameData& game = *CurrentGame::gameData;
    const DateTime today(2026, 5, 5);
    game.lastDailyCollectIndex = 3;
    game.dailyConsecutiveDaysAccumulated = 3;
    now = wrong > 0 ? today.AddDays(wrong) : today;
    game.UpdateDateFromDailyReward();
    now = wrong > 0 ? today : today.AddDays(wrong);
    game.CountDay(now);
    now = today.AddDays(1);
    game.CountDay(now);
    EXPECT_TRUE(DailyRewardManager::ThereIsNewReward());
    EXPECT_TRUE(DailyRewardManager::IsConsecutiveDay());
  }
  CurrentGame::serverClock = nullptr;
}
}  // namespace
