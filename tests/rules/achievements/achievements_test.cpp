/*
 * Checks how missions count, unlock and pay, first on the real table and then on two small
 * missions that join it for the length of a test. IncreaseValue and SetValue move a count towards
 * its targets, and ApplyReward pays the reached levels one by one from the lowest. These are
 * static calls that work on the game in CurrentGame::gameData; a manager component is created just
 * where credit for old progress or assigned slots are tested. The mission list, the on-off switch
 * and the current game outlive a test, so the fixtures set them and tidy up after themselves.
 */
#include <gtest/gtest.h>

#include <set>

#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "data/resources/QevResourcesManager.h"
#include "data/serialization/ByteCodes.h"
#include "engine/world/world.h"
#include "rules/achievements/AchievementFeeders.h"
#include "rules/achievements/AchievementsManager.h"

namespace {
class AchievementsTest : public testing::Test {
 protected:
  AchievementsTest() {
    // ApplyReward pays into the game behind this global, which is why a test can read the prize
    // from its own game member.
    CurrentGame::gameData = game;
    game->InitArmory(50, true);
    game->InitInventoryConsumable(50, true);
    resources.Initialize(game);
    AchievementsManager::ToggleAchievementsSystem(true);  // a lesson may have ended with its scene
  }
  ~AchievementsTest() override { CurrentGame::gameData = nullptr; }
  void AddGladiator(const char* id, FighterTypes type, int metaLevel) {
    auto fighter = std::make_shared<FighterData>();
    fighter->id = id;
    fighter->type = type;
    fighter->lvlData.metaLvl = metaLevel;
    game->fighters.push_back(fighter);
  }
  // The id must be in the table, because the result is dereferenced at once.
  static const AchievementMission& Get(const char* id) { return *AchievementsManager::Get(id); }
  static float CountOf(const char* id) { return Get(id).GetCurrentQuantity(); }

  // The world comes first, since resources is a reference to a component that is created in it.
  World world;
  std::shared_ptr<GameData> game = std::make_shared<GameData>();
  QevResourcesManager& resources = world.Create("Resources").Add<QevResourcesManager>();
};

TEST_F(AchievementsTest, ClaimsWalkThroughTheLevelsThatWerePassedAtOnce) {
  const AchievementMission& heroes = Get("UNLOCK_HEROES_ACHIEVEMENT");  // 1, 2 and 4
  ASSERT_EQ(heroes.GetMaxDifficulty(), 3);
  int unlocked = 0;
  Scope scope;
  AchievementsManager::AchievementUnlockedEvent.Add(&scope, [&](const AchievementMission&) { ++unlocked; });
  EXPECT_TRUE(AchievementsManager::IncreaseValue(heroes.achievementUniqueId, 3));
  EXPECT_EQ(unlocked, 1);
  // A count of 3 has passed 1 and 2 but not 4, so the current level is index 2, while the reward
  // of index 0 is the first to wait.
  EXPECT_EQ(heroes.GetCurrentDifficulty(), 2);
  EXPECT_EQ(heroes.GetLastPendingReward(), 0);
  EXPECT_TRUE(AchievementsManager::ApplyReward(heroes));
  EXPECT_EQ(heroes.GetLastPendingReward(), 1);
  EXPECT_TRUE(AchievementsManager::ApplyReward(heroes));
  EXPECT_EQ(heroes.GetLastPendingReward(), -1);
  EXPECT_FALSE(AchievementsManager::ApplyReward(heroes)) << "each is given once";

  AchievementsManager::IncreaseValue(heroes.achievementUniqueId, 1);
  EXPECT_EQ(unlocked, 3) << "the last level is told twice";
  EXPECT_TRUE(AchievementsManager::ApplyReward(heroes));
  EXPECT_EQ(game->statuesOwned["Fighter_Statue_Marble"], 1u);
  EXPECT_FALSE(AchievementsManager::IncreaseValue(heroes.achievementUniqueId, 1)) << "nothing is left to reach";
}

TEST_F(AchievementsTest, WhoPlayedBeforeIsCreditedOnceAndPaidTheOtherReward) {
  // Meta levels count from 0: 9 is enough for level 10, so "a" and "b" make 2 there, and "b" alone
  // makes 1 for level 20. The hero counts for neither, but he is the 1 of the heroes' mission.
  AddGladiator("a", FighterTypes::SPEAR, 9);
  AddGladiator("b", FighterTypes::DUAL_WEAPON, 25);
  AddGladiator("c", FighterTypes::HERO, 25);
  // The values of the three missions add up to the 8 that CARAVAN_1 must show: 3 + 2 + 3.
  game->progress.campaignProgress["Campaign"].pathProgress["Path 0"].missionsData = {
      {"1", {3}}, {"2", {2}}, {"3", {3}}};
  auto& manager = world.Create("Achievements").Add<AchievementsManager>();
  manager.Initialize();
  // The second call must add nothing, or the counts below would double.
  manager.Initialize();
  EXPECT_EQ(CountOf("GLADIATOR_LEVEL_10"), 2);
  EXPECT_EQ(CountOf("GLADIATOR_LEVEL_20"), 1);
  EXPECT_EQ(CountOf("GLADIATOR_LEVEL_30"), 0);
  EXPECT_EQ(CountOf("UNLOCK_HEROES_ACHIEVEMENT"), 1);
  EXPECT_EQ(CountOf("CARAVAN_1"), 8);
  const AchievementMission& road = Get("CARAVAN_1");
  // After the credit, the first level takes its reward from retrocompatibilityRewards, while the
  // second keeps its ordinary one.
  EXPECT_EQ(road.GetRewardAt(0).quantity, road.retrocompatibilityRewards[0].quantity);
  EXPECT_EQ(road.GetRewardAt(1).quantity, road.rewards[1].quantity);
}

TEST_F(AchievementsTest, EveryLineOfTheTableCanBeReachedAndPaid) {
  constexpr uint8_t NONE = 255;
  ASSERT_GT(AchievementsManager::GetAll().size(), 50u);
  std::set<std::string> titles;
  for (const AchievementMission& mission : AchievementsManager::GetAll()) {
    EXPECT_NE(ByteCodes::GetByteCodeForAchievement(mission.achievementUniqueId), NONE)
        << "add " << mission.achievementUniqueId << " to assets/ByteCodes/Achievements.csv";
    for (int i = 1; i < mission.GetMaxDifficulty(); ++i)
      EXPECT_GT(mission.GetTargetQuantity(i), mission.GetTargetQuantity(i - 1)) << mission.achievementUniqueId;
    // The count stops at the first target before it goes far beyond the last, so a mission is
    // tried both just at a target and well past it.
    for (float count : {mission.GetTargetQuantity(0), 1e9f})
      AchievementsManager::SetValue(mission.achievementUniqueId, count);
    // ApplyReward returns false when no reward is waiting, which ends the loop; the number of
    // rounds is the number of levels paid.
    int claimed = 0;
    while (AchievementsManager::ApplyReward(mission)) ++claimed;
    EXPECT_EQ(claimed, mission.GetMaxDifficulty()) << mission.achievementUniqueId;
    EXPECT_TRUE(titles.insert(mission.GetTitle()).second) << mission.GetTitle();
  }
}

// A mission with targets 5 and 10 for each of its levels.
AchievementMission MakeMission(const char* id) {
  AchievementMission mission;
  mission.achievementUniqueId = id;
  mission.targetQuantities = {5, 10};
  mission.rewards.resize(2);
  ValueFromText(mission.rewards[0], "Hard Reward 3");
  mission.rewards[1] = mission.rewards[0];
  mission.retrocompatibilityRewards = mission.rewards;
  // With both flags off, FIRST holds at 5 until it is claimed and then counts its second level
  // from zero.
  mission.isAchievement = mission.accumulable = false;
  return mission;
}

class GivenMissionsTest : public AchievementsTest {
 protected:
  GivenMissionsTest() {
    auto& all = AchievementsManager::GetAll();
    // The size before the two missions are added; the destructor cuts the list back to it, so that
    // later tests see the real table again.
    known = all.size();
    all.push_back(MakeMission("FIRST"));
    all.push_back(MakeMission("SECOND"));
    // SECOND refuses to count until FIRST has reached a level, and because it is not persistent
    // its count is dropped when a match starts.
    all.back().achievementDependencies = {"FIRST"};
    all.back().persistent = false;
  }
  ~GivenMissionsTest() override { AchievementsManager::GetAll().resize(known); }
  size_t known;
};

TEST_F(GivenMissionsTest, AMissionStopsAtEachLevelUntilItsRewardIsClaimed) {
  EXPECT_FALSE(AchievementsManager::IncreaseValue("SECOND", 1)) << "its time has not come";
  EXPECT_TRUE(AchievementsManager::IncreaseValue("FIRST", 7));
  EXPECT_EQ(Get("FIRST").GetAccumulatedQuantity(), 5) << "what was too much is lost";
  EXPECT_FALSE(AchievementsManager::IncreaseValue("FIRST", 1));
  EXPECT_TRUE(AchievementsManager::ApplyReward(Get("FIRST")));
  EXPECT_TRUE(AchievementsManager::IncreaseValue("FIRST", 4));
  EXPECT_EQ(CountOf("FIRST"), 4) << "from the end of the first level";
  EXPECT_TRUE(AchievementsManager::IncreaseValue("SECOND", 1));
  AchievementsManager::ToggleAchievementsSystem(false);
  EXPECT_FALSE(AchievementsManager::IncreaseValue("FIRST", 1)) << "nobody counts";
  AchievementsManager::ToggleAchievementsSystem(true);
}

TEST_F(GivenMissionsTest, SlotsHoldWhatWasAssignedLeast) {
  auto& manager = world.Create("Achievements").Add<AchievementsManager>();
  // Set before Initialize, which fills that one slot. SECOND still waits for FIRST, so FIRST must
  // be the choice.
  manager.achievements = 1;
  manager.Initialize();
  ASSERT_TRUE(manager.GetAssignedAchievements(0));
  EXPECT_EQ(manager.GetAssignedAchievements(0)->achievementUniqueId, "FIRST");
  AchievementsManager::IncreaseValue("FIRST", 5);
  // FIRST has been assigned once and SECOND, now open, not yet, so the same slot changes to
  // SECOND.
  EXPECT_EQ(manager.GetNewAssignedAchievement(GlobalDifficulty::BASIC, 0)->achievementUniqueId, "SECOND");
  AchievementsManager::IncreaseValue("SECOND", 3);
  // SECOND stands at 3 of 5, so FIRST is the one completed mission.
  EXPECT_EQ(manager.GetLatestCompletedAchievements().size(), 1);
  manager.InitializeOnPlayStart();
  EXPECT_EQ(CountOf("SECOND"), 0) << "each match begins it anew";
  EXPECT_TRUE(manager.GetLatestCompletedAchievements().empty());
}
}  // namespace
