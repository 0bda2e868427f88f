/*
 * Lets time pass over a saved game and checks how challenges and chests appear on the map, are
 * used up and come back. Visit moves the fixture's own clock and calls MapChallenges::Renew, which
 * changes the campaign's list of matches and reports the news. Win only writes a victory down: the
 * next Visit reports it and takes the challenge off the map. MapChests::Renew does the same for
 * chests with the same clock. Other tests generate match snapshots directly and check their
 * enemies, rewards, power and seeds.
 */
#include <gtest/gtest.h>

#include "data/matches/MatchResult.h"
#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "data/player/UserLocalData.h"
#include "data/resources/QevResourcesManager.h"
#include "engine/world/world.h"
#include "rules/gladiators/FighterManager.h"
#include "rules/map/MapChallenges.h"
#include "rules/map/MapChests.h"
#include "rules/map/MapPlan.h"
#include "rules/map/MapSettings.h"
#include "rules/matches/definitions/CampaignMatch.h"
#include "rules/matches/definitions/SinglePlayerEventMatch.h"
#include "rules/matches/factory/MatchsFactory.h"
#include "rules/rewards/RewardsManager.h"

namespace {
using enum MatchDifficulties;

// A saved game with three gladiators on the first path, and a clock.
class ChallengesTest : public testing::Test {
 protected:
  // The saved game, its headquarters and the user are in place before UnlockNewPath opens the
  // first path. The user's ID has to be the one Win names as the winner.
  ChallengesTest() {
    CurrentGame::gameData = std::make_shared<GameData>();
    CurrentGame::gameData->AddBuilding("1", std::make_shared<BuildingData>(0, 0, 0, 9, GameData::HEADQUARTER_NAME));
    CurrentGame::userSaveGame = std::make_shared<UserLocalData>();
    CurrentGame::userSaveGame->user = std::make_shared<UserInfo>();
    CurrentGame::userSaveGame->user->userID = "me";
    MapProgressRules::UnlockNewPath(Game());
    for (int power : {300, 200, 100}) {
      auto fighter =
          FighterManager::Instance().bots.GenerateAIFighterData(FighterTypes::SPEAR, 0, {.value = 90}, nullptr, false);
      // The generated power is overwritten so that the three add up to a known 600.
      fighter->power = power;
      Game().AddFighter(fighter);
    }
  }
  static GameData& Game() { return *CurrentGame::gameData; }
  static GameProgress::CampaignProgress& Campaign() {
    return Game().progress.campaignProgress[MapPlan::DEFAULT_CAMPAIGN_ID];
  }
  // Fractions of an hour are allowed, and 0 means another look at the same moment.
  MapChallenges::News Visit(double hoursLater = 0) {
    now = now + TimeSpan::Hours(hoursLater);
    return MapChallenges::Renew(Game(), now);
  }
  // As the end of its fight writes it down.
  void Win(const std::shared_ptr<RandomMatchSnapshot>& challenge) {
    // A failed assertion leaves this helper but not the test that called it.
    ASSERT_TRUE(challenge);
    MatchResult result;
    result.matchSnapshot = challenge;
    result.winner.emplace();
    result.winner->id = "me";
    BaseMatch::Of(*challenge)->DoSavegameOperationsWhenMatchEnds(result);
  }
  World world;
  DateTime now = DeviceClock::UtcNow();
};

TEST_F(ChallengesTest, NormalOnesComeEveryFewHoursAndAsManyAsThePathsHoldRoomFor) {
  auto news = Visit();
  ASSERT_EQ(news.normal.size(), 2u);
  EXPECT_NE(news.normal[0]->cityTransformId, news.normal[1]->cityTransformId);
  EXPECT_TRUE(Assets::Exists("scenes/" + news.normal[0]->scene));
  EXPECT_TRUE(news.normal[0]->costs.empty());
  Win(news.normal[0]);
  // The win was at hour 0, so 2.9 hours bring nothing new and the further 0.2 make 3.1 and bring
  // one. In between one of the two challenges is left, and the win is told at a single visit.
  news = Visit(2.9);
  EXPECT_TRUE(news.won);
  EXPECT_TRUE(news.normal.empty());
  EXPECT_EQ(Campaign().randonMatchs.size(), 1u);
  EXPECT_FALSE(Visit(0).won) << "it has left the map";
  EXPECT_EQ(Visit(0.2).normal.size(), 1u);

  // The list is emptied as well, so that a lack of room cannot be the reason why nothing comes
  // after four hours.
  Game().fighters.clear();
  Campaign().randonMatchs.clear();
  EXPECT_TRUE(Visit(4).normal.empty()) << "nobody could fight them";
}

TEST_F(ChallengesTest, ThoseThatComeTogetherAreNotAlike) {
  // The clock stands still during the visit, so both challenges are made at the same instant and
  // their seeds must differ by something other than the time.
  CurrentGame::serverClock = [this] { return now; };  // it tells whole milliseconds
  DeviceClock::FollowSystem();
  auto news = Visit();
  // The lambda holds a pointer to this fixture, so it is removed before an assertion can end the
  // test.
  CurrentGame::serverClock = nullptr;
  ASSERT_EQ(news.normal.size(), 2u);
  EXPECT_NE(news.normal[0]->fixedSeed, news.normal[1]->fixedSeed) << "power, enemies and traps follow from it";
}

TEST_F(ChallengesTest, OnesOfADeviceWithAWrongClockStayAsWell) {
  // The device believes it is 2010 while the server tells the real time. Challenges dated by the
  // device would look years old an hour later and be cleared away as forgotten ones.
  DeviceClock::Set(DateTime(2010, 1, 1));
  CurrentGame::serverClock = [this] { return now; };
  ASSERT_EQ(Visit().normal.size(), 2u);
  Visit(1);
  EXPECT_EQ(Campaign().randonMatchs.size(), 2u);
  CurrentGame::serverClock = nullptr;
}

TEST_F(ChallengesTest, WinsLeadToAHarderOneThatGoesAwayAgain) {
  const MapSettings& settings = MapSettings::Get();
  MapChallenges::News news;
  // Four hours are longer than the wait for a new challenge, so there is one to win in each round.
  // The hard one must not come early, as the last win is first seen at the visit after the loop.
  for (int won = 0; won < settings.normalChallengesToUnlockHard; ++won) {
    news = Visit(4);
    EXPECT_FALSE(news.hard);
    Win(Campaign().randonMatchs.front());
  }
  news = Visit();
  EXPECT_EQ(news.normalWins, settings.normalChallengesToUnlockHard - 1) << "the last one is still to be shown";
  ASSERT_TRUE(news.hard);
  EXPECT_EQ(news.hard->difficulty, HARD);
  // Making the hard challenge uses up the wins that earned it, so the count starts again from 0
  // and a second visit brings no other.
  EXPECT_EQ(Game().progress.GetChallengesWon(NORMAL), 0);
  EXPECT_FALSE(Visit().hard) << "one for so many wins";

  // The limit is in seconds and Visit takes hours. The extra 0.1, six minutes, puts the visit just
  // past it.
  Visit(settings.secondsToOutdateHardChallenges / 3600.0 + 0.1);
  EXPECT_EQ(Campaign().GetRandomMatchsCount(HARD), 0) << "its time is over";

  // The counters are set by hand: enough hard wins for an epic one, and two hard ones owed. The
  // visit brings the epic one and one of the hard ones, which leaves 2 - 1 = 1 owed.
  Game().progress.hardChallengesWonCounter = settings.hardChallengesToUnlockEpic;
  Game().progress.hardChallengesToGenerate = 2;
  news = Visit();
  EXPECT_TRUE(news.epic && news.hard);
  EXPECT_EQ(Game().progress.hardChallengesToGenerate, 1) << "one of a kind at a visit";
}

TEST_F(ChallengesTest, AHarderOneWaitsForAFreePlace) {
  Visit();
  auto other = Campaign().randonMatchs.front();
  Campaign().randonMatchs.clear();
  // A copy of one challenge goes to each challenge place of the first path, so none is free. The
  // hard one that was earned is then kept as owed, and comes at the first visit after a place is
  // cleared.
  for (const std::string& place : MissionPath::All().front()->Places("challenge"))
    Campaign().SaveNewRandomMatch(other->Clone<RandomMatchSnapshot>(), "Path 0", place);
  Game().progress.normalChallengesWonCounter = 3;
  EXPECT_FALSE(Visit().hard);
  EXPECT_EQ(Game().progress.hardChallengesToGenerate, 1);
  Campaign().randonMatchs.pop_back();
  EXPECT_TRUE(Visit().hard);
}

TEST_F(ChallengesTest, WhatNobodyCanReachIsForgotten) {
  Visit();
  // This refers to the campaign's own list and so shows what each visit did to it. One entry gets
  // a place that is not on the map, the other a definition that does not exist, and both go at
  // once without waiting for hours to pass.
  auto& standing = Campaign().randonMatchs;
  standing[0]->cityTransformId = "challenge 99";
  standing[1]->originalBaseMatchReference = "Matches/RandomMatches/Gone";
  Visit();
  EXPECT_TRUE(standing.empty());
  EXPECT_EQ(Visit(4).normal.size(), 2u);
  std::string old = standing[0]->id;
  // After a month away the old challenge has been replaced, which the new ID at the same position
  // shows.
  Visit(24 * 31);
  EXPECT_NE(standing[0]->id, old);
}

// Until the headquarters have grown, statues hold shield bearers only.
TEST_F(ChallengesTest, NewcomersOnTheFirstRoadMayEnterAllOfThem) {
  for (auto& mission : CampaignMatch::All()) {
    if (mission->pathId != CampaignMatch::All().front()->pathId) continue;
    std::string arena;
    auto* kinds = RandomMatchesCollection::SearchRandomMatchesForLevel(
        mission->scene, MapSettings::Get().possibleMatchesCollection, arena);
    // The search writes the scene it settled on into arena, and that has to be the mission's own.
    // Each kind found there must let in at least one shield bearer, or a newcomer could not enter
    // it.
    ASSERT_TRUE(kinds);
    EXPECT_EQ(arena, mission->scene);
    for (auto& kind : kinds->randomMatches)
      EXPECT_GT(kind->GetFighterClassRestriction(FighterTypes::SWORD_SHIELD, true)->quantity, 0) << kind.Path();
  }
}

TEST_F(ChallengesTest, EveryKindHasItsEnemiesAndRewardsHoweverOftenItIsLookedAt) {
  for (auto& fighter : Game().fighters) fighter->power *= 5;  // new schools meet fewer at once
  for (auto& listed : MapSettings::Get().possibleMatchesCollection.back().randomMatches) {
    ASSERT_TRUE(listed) << listed.Path();
    SCOPED_TRACE(listed->name);
    auto match = MatchsFactory::GenerateChallengeMatch(*listed, "Battle_Arena_1", HARD, {});
    int kindsOfRewards = 0;
    // The snapshot is generated once and completed twice. The second pass must replace what the
    // first one filled in: adding to it would give six enemies instead of three.
    for (int look = 0; look < 2; ++look) {
      MatchsFactory::CompleteSnapshotWithCombatMode(*listed, *match, true);
      EXPECT_EQ(match->enemyInfo->rounds.front().fightersIds.size(), 3u);
      EXPECT_EQ(match->enemyInfo->fighters.size(), 3u);
      int kinds = int(RewardsRegistry::LoadRegistry(*match->fixedRewardsRegistry).GetAllRewards().size());
      if (look) EXPECT_EQ(kinds, kindsOfRewards);
      kindsOfRewards = kinds;
    }
    EXPECT_GT(kindsOfRewards, 1);
  }
}

TEST_F(ChallengesTest, AnEventsStageKeepsToTheBoundsOfItsEvent) {
  SinglePlayerEventMatch stage;
  stage.type = MatchTypes::SINGLE_PLAYER_EVENT;
  stage.liveEventId = "lions";
  stage.stageIndex = 2;
  stage.useDifficultyBalance = true;
  stage.difficultyBalance = 0.5f;
  stage.powerModifier = 2;
  GenerationDataForSnapshots bounds{
      .minPower = 100, .maxPower = 500, .minLootMetaLevel = 4, .maxLootMetaLevel = 8, .fixedSeed = 7};
  auto first = MatchsFactory::GenerateMatchSnapshot(stage, HARD, false, &bounds);
  auto again = MatchsFactory::GenerateMatchSnapshot(stage, HARD, false, &bounds);
  // Both values lie three quarters of the way up their bounds: 100 + 0.75 * 400 = 400, doubled by
  // powerModifier to 800, and 4 + 0.75 * 4 = 7. The seed is the 7 of the bounds plus the stage's
  // index 2.
  EXPECT_EQ(first->totalPower, 800);
  EXPECT_EQ(first->lootMetaLevel, 7);
  EXPECT_EQ(first->fixedSeed, 9);
  EXPECT_EQ(first->randomSeed, again->randomSeed);
  EXPECT_TRUE(first->IsPartOfLiveEvent());
  EXPECT_EQ(BaseMatch::Find(*first), &stage);
  // Without bounds the power comes from the gladiators, whose 300, 200 and 100 make the 600
  // expected at least.
  bounds = {};
  EXPECT_GE(MatchsFactory::GenerateMatchSnapshot(stage, HARD, false, &bounds)->totalPower, 600)
      << "from the player's gladiators";
}

TEST_F(ChallengesTest, ChestsComeBackAfterHoursAndAreOpenedOnce) {
  auto& standing = Campaign().chestsPositions;
  // Moves the clock and renews in one step, so successive waits add up: 7.9 and then 0.2 hours
  // cross the eight after which an opened chest is replaced.
  auto wait = [&](double hours) { MapChests::Renew(Game(), now = now + TimeSpan::Hours(hours)); };
  wait(0);
  ASSERT_EQ(standing.size(), 2u);
  EXPECT_EQ(MapChests::PlaceOf(standing[0]).pathId, "Path 0");
  // Coins are paid into this manager, so it has to exist before the first chest is opened.
  world.Create("Resources").Add<QevResourcesManager>();
  std::string chest = standing[0];
  EXPECT_TRUE(MapChests::ApplyRewardForRanomMapChests(Game(), chest, nullptr));
  int coins = QevResourcesManager::Instance->GetResource(ResourceTypes::HARD_COIN);
  EXPECT_TRUE(coins >= 1 && coins <= 3) << coins;
  EXPECT_FALSE(MapChests::ApplyRewardForRanomMapChests(Game(), chest, nullptr));
  EXPECT_EQ(QevResourcesManager::Instance->GetResource(ResourceTypes::HARD_COIN), coins);
  wait(7.9);
  EXPECT_EQ(standing.size(), 1u);
  wait(0.2);
  EXPECT_EQ(standing.size(), 2u);
  // Neither entry matches a place on an open path. They stay in the list but do not count against
  // the player's two, so the renewal makes 2 + 2 = 4.
  standing = {"Path 0-chest 99", "Path 7-chest 0"};
  wait(8.1);
  EXPECT_EQ(standing.size(), 4u) << "two whose places are gone, and two for the player";
}

TEST_F(ChallengesTest, AMissionsChestOpensForItsStarAndIsPendingWhenItIsClaimed) {
  const MissionPath& path = *MissionPath::All().front();
  const auto& chest = path.missionChests.front();
  // The chest is visible before it can be claimed. A star on its mission opens it, and a claim
  // leaves one pending reward and removes the chest, so a second claim gives nothing.
  EXPECT_TRUE(MapChests::CanInstantiateChest(Game(), path, chest));
  EXPECT_FALSE(MapChests::Claim(Game(), path, chest));
  Campaign().pathProgress[path.Id()].missionsData[chest.mission].stars = 1;
  EXPECT_TRUE(MapChests::Claim(Game(), path, chest)->HasRewards());
  EXPECT_EQ(RewardsManager::CountPendingRewards(), 1);
  EXPECT_FALSE(MapChests::CanInstantiateChest(Game(), path, chest));
  EXPECT_FALSE(MapChests::Claim(Game(), path, chest));
}
}  // namespace
