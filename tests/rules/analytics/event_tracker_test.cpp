/*
 * Checks which events reach analytics, what they carry and which switches let them through.
 * PlayFabCore holds the switches, the rules or a direct call cause an event, and StandIns records
 * what analytics was asked, so that a test can count events by name or search the text of the last
 * one. The counts run on through a test and are never reset between steps. Tests that need a
 * player put one into CurrentGame::gameData and take it out again at the end, because that global
 * outlives them.
 */
#include <gtest/gtest.h>

#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "engine/world/world.h"
#include "online/PlayFabCore.h"
#include "rules/analytics/EventTracker.h"
#include "rules/clans/Clan.h"
#include "rules/gladiators/heroes/HeroFightersUnlocks.h"
#include "rules/matches/ArenaFight.h"
#include "rules/matches/CombatManager.h"
#include "rules/matches/definitions/CampaignMatch.h"
#include "services/standins/StandIns.h"

namespace {
class EventTrackerTest : public testing::Test {
 protected:
  // Both switches must be on for the player's own events. The component is what listens to the
  // game; without it just the static calls tell anything.
  EventTracker& TellEverything() {
    core.enableAnalyticsFirebase = core.enableEventTracker = true;
    return world.Create("Tracker").Add<EventTracker>();
  }
  // Declared before the world, so it is destroyed after it and is still there while the world's
  // components go.
  StandIns outside;
  World world;
  PlayFabCore& core = world.Create("Core").Add<PlayFabCore>();
};

TEST_F(EventTrackerTest, NothingThatThePlayerDoesIsToldUnlessTheServerWantsIt) {
  core.enableAnalyticsFirebase = true;
  EventTracker::VIPChestOpened();
  EXPECT_EQ(outside.analytics.CountAsked("vipChestOpened"), 0);
  core.enableEventTracker = true;
  EventTracker::VIPChestOpened();
  EXPECT_EQ(outside.analytics.CountAsked("vipChestOpened"), 1);
}

TEST_F(EventTrackerTest, WhoBecomesAVipIsToldOnceAndOnlyWhereEventsGo) {
  world.Create("Tracker").Add<EventTracker>();
  // The first pass has analytics off and must leave the count at 0, the second brings it to 1.
  // Each pass needs a new GameData, since one that is a VIP already would have nothing to tell.
  for (int told : {0, 1}) {
    core.enableAnalyticsFirebase = told > 0;
    GameData game;
    game.SetImVIP(true);
    game.SetImVIP(true);
    EXPECT_EQ(outside.analytics.CountAsked("vip_update"), told);
  }
}

TEST_F(EventTrackerTest, AGladiatorsSaleIsToldWithItsPriceAndTheLastPurchaseOnce) {
  EventTracker& tracker = TellEverything();
  CurrentGame::gameData = std::make_shared<GameData>();
  FighterData fighter;
  fighter.id = "Lucius";
  // The first sale tells this flag and clears it, so the same sale told again must say False.
  tracker.AnalyticsData.recentPurchase = true;
  for (const char* bought : {"recentPurchase=True", "recentPurchase=False"}) {
    EventTracker::GladiatorSell(fighter, {{ResourceTypes::GOLD, 70}, {ResourceTypes::STONE, 5}});
    const std::string& told = outside.analytics.AllAsked().back().with;
    for (const char* part : {"gladiatorID=Lucius", "resourceRewardGold=70", "currentHardCoin=0", bought})
      EXPECT_NE(told.find(part), std::string::npos) << part << " in " << told;
    EXPECT_EQ(told.find("=5"), std::string::npos) << "stone has no name there";
  }
  CurrentGame::gameData = nullptr;
}

TEST_F(EventTrackerTest, AHeroWhoJoinsThePlayerIsToldByHisName) {
  TellEverything();
  CurrentGame::gameData = std::make_shared<GameData>();
  const HeroFigtherSO& hero = *HeroFightersUnlocks::Get().heroes.front();
  hero.Unlock();
  ASSERT_EQ(outside.analytics.CountAsked("gladiatorHired"), 1);
  // This reads the last event, so the hiring must be the last thing that Unlock tells.
  const std::string& told = outside.analytics.AllAsked().back().with;
  EXPECT_NE(told.find("itemID=" + hero.GetName()), std::string::npos) << told;
  CurrentGame::gameData = nullptr;
}

TEST_F(EventTrackerTest, ChestsAreToldWithTheFightThatTheyAreFrom) {
  TellEverything();
  auto match = ArenaFight::Prepare(*CampaignMatch::All()[1], MatchDifficulties::NORMAL, 1);
  ArenaFight fight(match);
  fight.Combat().Arena.MatchSnapshot = match;
  // The event takes its mission from the fight's snapshot, which shares the match, so changes to
  // match below show in the next call.
  auto told = [&] {
    EventTracker::MultiChestClosed(4, false, false);
    return outside.analytics.AllAsked().back().with;
  };
  std::string ofMission = told();
  for (const char* part : {"missionID=1", "missionSource=0", "keysPurchased=True"})
    EXPECT_NE(ofMission.find(part), std::string::npos) << part << " in " << ofMission;
  // With a live event's id, missionID becomes that id, missionNum follows stageIndex, and
  // missionSource changes from 0 to CAMPAIGN.
  match->liveEventId = "WinterFeast";
  match->stageIndex = 2;
  std::string ofEvent = told();
  for (const char* part : {"missionID=WinterFeast", "missionNum=2", "missionSource=CAMPAIGN"})
    EXPECT_NE(ofEvent.find(part), std::string::npos) << part << " in " << ofEvent;
}

TEST_F(EventTrackerTest, AMissionIsBegunOnceWhateverItsRounds) {
  TellEverything();
  CurrentGame::gameData = std::make_shared<GameData>();
  auto match = ArenaFight::Prepare(*CampaignMatch::All()[1], MatchDifficulties::NORMAL, 1);
  ArenaFight fight(match);
  CombatManager& combat = fight.Combat();
  combat.Arena.MatchSnapshot = match;
  // A first start, a retry of the same round and a second round. The count is a running total, so
  // 1 in each pass means that the first alone was told.
  for (auto [round, isRetry] : {std::pair(0, false), std::pair(0, true), std::pair(1, false)}) {
    combat.Arena.RoundIndex = round;
    combat.IsRoundRetry = isRetry;
    CombatManager::OnCombatStarted.Raise(combat);
    EXPECT_EQ(outside.analytics.CountAsked("missionStarted"), 1) << "in round " << round;
  }
  CurrentGame::gameData = nullptr;
}

TEST_F(EventTrackerTest, WhatGoesWrongWithAClanIsTold) {
  core.enableAnalyticsFirebase = true;
  outside.backend.fails = true;
  Clan::LeaveClan({});
  outside.Update(0.1);
  EXPECT_EQ(outside.analytics.CountAsked("LeaveClanFailed"), 1);
}

TEST_F(EventTrackerTest, ErrorsAndExceptionsAreToldWithTheirCallersAndNeverInCircles) {
  core.enableAnalyticsFirebase = core.enableExceptionLog = true;
  world.Frame(0.1);
  Event<> something;
  // The exception must end inside Raise: it is logged there and does not reach the test.
  something.Add(&core, [] { throw std::runtime_error("a stone fell down"); });
  something.Raise();
  Log::Error("no stone fell down");
  Log::Warning("stones may fall down");
  // If telling an error caused another error, more events would gather during these frames.
  // Exactly two may be there: the exception and the error, in that order, and nothing for the
  // warning.
  for (int i = 0; i < 4; ++i) world.Frame(0.1);
  std::vector<std::pair<std::string, std::string>> told;
  for (auto& event : outside.analytics.AllAsked()) told.emplace_back(event.what, event.with);
  ASSERT_EQ(told.size(), 2u);
  EXPECT_EQ(told[0].first, "LogException");
  EXPECT_NE(told[0].second.find("a stone fell down"), std::string::npos);
  EXPECT_EQ(told[1].first, "LogError");
  EXPECT_NE(told[1].second.find("stacktrace=carvalon_tests("), std::string::npos) << told[1].second;
}
}  // namespace
