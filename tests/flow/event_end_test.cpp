/*
 * Moves live events and the clock while the player fights, stays in his city or looks at the map.
 * Announce writes the dates into the LiveEventManager and initializes it again, and IsOn waits
 * until the game has taken the new event over. After that DeviceClock jumps ahead, and a few
 * frames let the game notice it. All dates are counted from the server's time at the moment of the
 * announcement.
 */
#include "core/scenes/SceneSignals.h"
#include "devtools/Cheats.h"
#include "rules/events/LiveEventOnMap.h"
#include "rules/events/LiveEventRun.h"
#include "rules/map/MapManager.h"
#include "rules/rewards/RewardsManager.h"
#include "support/grown_game.h"
#include "windows/common/QevWindow.h"

namespace {
class EventEndTest : public GrownGame {
 protected:
  // As the server's calendar says it.
  static void Announce(const char* id, double hours, double beginsIn = 0) {
    LiveEventManager& events = *LiveEventManager::Instance;
    DateTime now = CurrentGame::ServerTime();
    events.liveEventIdDev = id;
    // The preview begins at once, so an event can be the current one before it starts, as LongRoad
    // is.
    events.previewDateDev = now;
    events.startDateDev = now + TimeSpan::Hours(beginsIn);
    events.endDateDev = now + TimeSpan::Hours(hours);
    // Comes after the fields, so that the manager starts with the new dates and not with those of
    // the event before.
    events.Initialize(nullptr);
  }
  // The calendar of today may have another one of that name.
  bool IsOn(const std::string& id) {
    return PassUntil([&] {
      auto event = LiveEventManager::Current();
      // The name alone isn't enough; the end tells the announced event from another one of the
      // same name.
      return event && event->id == id && event->EndDateTime == LiveEventManager::Instance->endDateDev;
    });
  }
};

TEST_F(EventEndTest, AFightIsPaidAlsoWhenTheNextEventBeginsBeforeItsEnd) {
  ASSERT_TRUE(ComesToCityGrown());
  Announce("OldLions", 1);
  ASSERT_TRUE(IsOn("OldLions"));
  QevWindow::CloseAll();
  ASSERT_TRUE(LiveEventRun::Fight());
  ASSERT_TRUE(StandsInArena());
  BeginFight();
  // OldLions lasts one hour, so it is over while the fight still runs.
  DeviceClock::Advance(TimeSpan::Hours(2));
  Announce("DailyFight", 24);
  Pass(3);
  EXPECT_EQ(Cheats::Do("Win"), "");
  ASSERT_TRUE(PassUntil(LiveEventRun::HasRewardToBeClaimed));
  // Counted before he leaves the arena, since the reward for the fight is handed over on the way
  // to the map.
  int waiting = RewardsManager::CountPendingRewards(true);
  SceneSignals::WantsHome.Raise();
  ASSERT_TRUE(ReachesCity());
  SceneSignals::WantsMap.Raise();
  EXPECT_TRUE(IsOn("DailyFight"));
  ASSERT_EQ(RewardsManager::CountPendingRewards(true), waiting + 1);
  EXPECT_NE(CurrentGame::Belongings().pendingRewardsFromGifts.back()->msg, "") << "it says what it is for";
}

TEST_F(EventEndTest, WhoeverTriesAFightAgainMeetsTheSameEnemiesWithTheSameChances) {
  ASSERT_TRUE(ComesToCityGrown());
  Announce("OldLions", 72);
  ASSERT_TRUE(IsOn("OldLions"));
  QevWindow::CloseAll();
  // Sets keep equal values once, so two attempts that are alike leave a size of 1.
  std::set<int> chances;
  std::set<std::string> enemies;
  for (int attempt = 0; attempt < 2; ++attempt) {
    ASSERT_TRUE(LiveEventRun::Fight());
    ASSERT_TRUE(StandsInArena());
    chances.insert(CombatManager::Instance->Arena.MatchSnapshot->randomSeed);
    std::string all;
    // Name, power and place go into one text, so a change in any of them makes a second entry.
    for (AbstractFighter* enemy : CombatManager::Instance->GetFighters(false))
      all += enemy->Data->name + std::to_string(enemy->InitialPower) + enemy->GetPoint().ToString();
    enemies.insert(all);
    SceneSignals::WantsHome.Raise();
    ASSERT_TRUE(ReachesCity());
  }
  EXPECT_EQ(enemies.size(), 1u);
  EXPECT_EQ(chances.size(), 1u);
}

TEST_F(EventEndTest, TheNextDaysFightsComeWhileThePlayerIsInHisCity) {
  ASSERT_TRUE(ComesToCityGrown());
  Announce("WinterFeast", 72);
  ASSERT_TRUE(IsOn("WinterFeast"));
  CurrentGame::gameData->JoinToSinglePlayerEvent("");
  // Stage 0 counts as passed, which makes one stage in all.
  LiveEventRun::Mine()->stageIndex = 0;
  Pass(2);
  ASSERT_EQ(LiveEventRun::StagesPassed(), 1);
  // A day is less than the 72 hours of the event, so the event goes on and only its stages begin
  // anew.
  DeviceClock::Advance(TimeSpan::Hours(24));
  Pass(2);
  EXPECT_EQ(LiveEventRun::StagesPassed(), 0);
}

TEST_F(EventEndTest, TheNextEventComesToTheMapWhenItIsSeen) {
  ASSERT_TRUE(ComesToCityGrown());
  SceneSignals::WantsMap.Raise();
  ASSERT_TRUE(PassUntil([] { return MapManager::Instance && MapManager::Instance->IsIdle(); }));
  Pass(1);
  // Opens a window over the map. As long as it lies there, the new event can't be seen and has to
  // stay new.
  MapManager::Instance->LastCampaignMission()->Tap();
  ASSERT_EQ(QevWindow::GetOpenedWindows(), 1);
  Announce("OldLions", 72);
  ASSERT_TRUE(IsOn("OldLions"));
  Pass(2);
  EXPECT_TRUE(LiveEventRun::Mine()->isNew);
  QevWindow::CloseAll();
  Pass(2);
  EXPECT_FALSE(LiveEventRun::Mine()->isNew);
  EXPECT_TRUE(LiveEventOnMap::Find()->object->IsActiveSelf());
}

TEST_F(EventEndTest, AnEventThatBeginsWhileThePlayerLooksAtTheMapIsCountedDownToItsEnd) {
  ASSERT_TRUE(ComesToCityGrown());
  // Begins in one hour and ends in 72, both counted from now.
  Announce("LongRoad", 72, 1);
  ASSERT_TRUE(IsOn("LongRoad"));
  SceneSignals::WantsMap.Raise();
  ASSERT_TRUE(PassUntil([] { return MapManager::Instance && MapManager::Instance->IsIdle(); }));
  // Kept for its dates, because the current event may be another one by the end of the test.
  const auto event = LiveEventManager::Current();
  ASSERT_TRUE(LiveEventOnMap::Find());
  EXPECT_EQ(LiveEventOnMap::Find()->RandomMatchSnapshot->endDate, event->StartDateTime);
  DeviceClock::Advance(TimeSpan::Hours(1));
  Pass(2);
  EXPECT_EQ(LiveEventOnMap::Find()->RandomMatchSnapshot->endDate, event->EndDateTime);
  // An unclaimed reward is what must hold the event on the map after its end.
  LiveEventRun::Mine()->hasRewardToBeClaimed = true;
  LiveEventRun::Mine()->eventReward = std::make_shared<SaveableRegistry>();
  // With the hour before, 73 have gone by, one more than the event lasts.
  DeviceClock::Advance(TimeSpan::Hours(72));
  Pass(2);
  ASSERT_TRUE(LiveEventOnMap::Find()) << "what was won waits there";
  EXPECT_FALSE(LiveEventOnMap::Find()->RandomMatchSnapshot->HasEndDate());
}
}  // namespace
