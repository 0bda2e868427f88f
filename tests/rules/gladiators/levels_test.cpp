/*
 * Checks the arithmetic and the events of gladiator levels: one running number joins rank and
 * level, AddExp gathers experience, and a separate call turns it into a level or a promotion. The
 * fixture holds one fighter and one FighterLevels, and Put moves the fighter to a level with
 * matching experience. Boosters live in the static CurrentGame::gameData, which is made anew for
 * each test.
 */
#include <gtest/gtest.h>

#include "core/texts/LocalizationManager.h"
#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "engine/base/log.h"
#include "rules/gladiators/levels/FighterLevels.h"

namespace {
class LevelsTest : public testing::Test {
 protected:
  LevelsTest() {
    LocalizationManager::getInstance().LoadLanguageV2("EN");
    CurrentGame::gameData = std::make_shared<GameData>();
  }
  ~LevelsTest() override { CurrentGame::gameData = nullptr; }
  // Level and total have to be moved together, since a total below the start of the level counts
  // as missing experience.
  void Put(int metaLevel) {
    fighter.lvlData = FighterLevels::GetLevelDataFromMetaLevel(metaLevel);
    fighter.totalExperience = FighterLevels::GetAccumulatedExpInSpecificLevel(fighter, metaLevel);
  }
  int SizeOfLevel() { return FighterLevels::GetRelativeExpToNextLevel(fighter); }
  FighterLevels levels;
  FighterData fighter;
};

TEST_F(LevelsTest, LevelsAndRanksAreOneScale) {
  struct Case {
    int rank, level, metaLevel, clampedRank, clampedLevel;
  };
  // Rank 7 and level 12 are cut to 4 and 9, which gives 4 * 10 + 9 = 49; negative values become 0.
  for (auto [rank, level, meta, clampedRank, clampedLevel] :
       std::initializer_list<Case>{{7, 12, 49, 4, 9}, {-1, -1, 0, 0, 0}, {2, 3, 23, 2, 3}}) {
    auto data = FighterLevels::GetLevelData(rank, level);
    EXPECT_EQ(data.metaLvl, meta);
    EXPECT_EQ(data.rank, clampedRank);
    EXPECT_EQ(data.lvl, clampedLevel);
  }
  EXPECT_EQ(FighterLevels::GetLevelDataFromMetaLevel(55).rank, 5) << "enemies go beyond the player's ranks";
  // Promotion needs the last level of a rank and a rank above: 39 qualifies, 49 has nothing above
  // it and 18 is one level short.
  for (auto [rank, meta, can] :
       std::initializer_list<std::tuple<int, int, bool>>{{0, 9, true}, {3, 39, true}, {4, 49, false}, {1, 18, false}})
    EXPECT_EQ(FighterLevels::CanPromote(rank, meta), can) << meta;
  // Both parts are shown counted from one, so 12, which is rank 1 and level 2, reads as Rk.2 Lv.3.
  EXPECT_EQ(FighterLevels::GetReadableRankAndMetaLevel(12), "Rk.2 Lv.3");
  EXPECT_EQ(FighterLevels::GetReadableRankAndMetaLevel(9), "Rk.1 Lv.10");
  EXPECT_EQ(FighterLevels::GetReadableRank(55), "Rk.5");
}

TEST_F(LevelsTest, EnoughExperienceRaisesTheLevelAndHeals) {
  fighter.normalizedHealth = 0.2f;
  fighter.training = 5;
  std::vector<std::string> told;
  Scope scope;
  levels.OnAddExpHandler.Add(&scope, [&](FighterData&, int exp) { told.push_back("exp " + std::to_string(exp)); });
  levels.OnHealthModified.Add(&scope, [&](FighterData&, float) { told.push_back("health"); });
  levels.onLevelUp.Add(&scope, [&](const FighterData::LevelData& level, int, bool promoted) {
    told.push_back((promoted ? "rank " : "level ") + std::to_string(level.metaLvl));
  });
  // The first level takes 80 points, so this adds 79 and leaves the fighter one short.
  levels.AddExp(fighter, SizeOfLevel() - 1, false);
  EXPECT_FALSE(FighterLevels::CanLevelUp(fighter));
  EXPECT_GT(FighterLevels::GetExpProgress(fighter), 0.9f);
  levels.AddExp(fighter, 1, false);
  ASSERT_TRUE(FighterLevels::CanLevelUp(fighter));
  // AddExp alone leaves the level as it was; the step up happens here, with the healing told
  // before the new level.
  levels.ForceLevelUp(fighter);
  EXPECT_EQ(fighter.lvlData.metaLvl, 1);
  EXPECT_TRUE(fighter.IsHealed());
  EXPECT_TRUE(fighter.HasTrainingLost()) << "what was trained will be forgotten one day";
  EXPECT_TRUE(fighter.IsNewUnlock(UnlockTypes::ActiveSkill1));
  levels.AddExp(fighter, -5, false);
  EXPECT_EQ(told, (std::vector<std::string>{"exp " + std::to_string(79), "exp 1", "health", "level 1", "exp -5"}));
}

TEST_F(LevelsTest, TheLastLevelOfARankIsLeftByPromotion) {
  // 19 is the tenth level of rank 1, so however much experience there is, the way on leads through
  // promotion to 20.
  Put(19);
  fighter.totalExperience += 10 * SizeOfLevel();
  EXPECT_FALSE(FighterLevels::CanLevelUp(fighter));
  ASSERT_TRUE(FighterLevels::CanPromote(fighter));
  levels.ForcePromoteFighter(fighter);
  EXPECT_EQ(fighter.lvlData.metaLvl, 20);
  EXPECT_EQ(fighter.lvlData.rank, 2);
  EXPECT_EQ(fighter.lvlData.lvl, 0);
  EXPECT_TRUE(fighter.HasUnlock(UnlockTypes::RankUp, 2));
  Put(49);
  fighter.totalExperience += SizeOfLevel();
  EXPECT_FALSE(FighterLevels::CanPromote(fighter)) << "there is no rank above";
  int before = fighter.totalExperience;
  levels.AddExp(fighter, 100, true);
  EXPECT_EQ(fighter.totalExperience, before);
}

TEST_F(LevelsTest, ASlotThatIsOpenRaisesItsSkill) {
  // The slot is open beforehand, so reaching level 9 raises slot and skill from 0 to 1 without
  // marking the slot as new.
  fighter.AddOrUpgradeUnlock(UnlockTypes::ActiveSkill1, 0);
  fighter.AddNewSkill("ChargeSkill", false, 0);
  Put(9);
  levels.AddUnocksAndUpgradeSkills(fighter);
  EXPECT_EQ(fighter.GetSkillLevel("ChargeSkill", false, false), 1);
  EXPECT_EQ(fighter.GetUnlockLevel(UnlockTypes::ActiveSkill1), 1);
  EXPECT_FALSE(fighter.IsNewUnlock(UnlockTypes::ActiveSkill1));
}

TEST_F(LevelsTest, MissingExperienceIsRepairedForThePlayerOnly) {
  Put(5);
  int start = fighter.totalExperience;
  fighter.totalExperience = 3;
  fighter.isAI = true;
  EXPECT_LT(FighterLevels::GetNeededExpToNextLevel(fighter), 0);
  fighter.isAI = false;
  Log::Capture log;
  // For the player this query also writes: it lifts the total to the start of the level and logs
  // an error. The second call below finds nothing to mend, so the count stays at 1.
  EXPECT_EQ(FighterLevels::GetNeededExpToNextLevel(fighter), 0);
  EXPECT_EQ(fighter.totalExperience, start);
  FighterLevels::GetNeededExpToNextLevel(fighter);
  EXPECT_EQ(log.Count(LogLevel::Error), 1);
}

TEST_F(LevelsTest, TrainingIsKeptWhileABoosterRuns) {
  FighterLevels::SetTrainingLost(fighter, 60.0f);
  EXPECT_FALSE(fighter.HasTrainingLost()) << "untrained";
  fighter.training = 1;
  auto booster = std::make_shared<ActiveBoosterData>();
  booster->type = BoosterType::TRAINING;
  booster->endDate = CurrentGame::ServerTime().AddSeconds(10);
  CurrentGame::gameData->AddActiveBooster(booster);
  FighterLevels::SetTrainingLost(fighter, 60.0f);
  EXPECT_FALSE(fighter.HasTrainingLost());
  // With its end moved into the past the booster no longer protects the training, and the loss
  // date is set more than a day ahead.
  booster->endDate = CurrentGame::ServerTime().AddSeconds(-10);
  FighterLevels::ResetTrainingLost(fighter);
  EXPECT_TRUE(fighter.HasTrainingLost());
  EXPECT_GT(fighter.trainingLostDate, CurrentGame::ServerTime().AddDays(1));
}

TEST_F(LevelsTest, HealthIsAShare) {
  // NaN needs its own care, since comparisons with it are false and a plain clamp would hand it
  // through.
  for (auto [given, kept] : std::initializer_list<std::pair<float, float>>{
           {1.7f, 1}, {-1, 0}, {0.25f, 0.25f}, {std::numeric_limits<float>::quiet_NaN(), 0}}) {
    levels.ModifyHealth(fighter, given);
    EXPECT_EQ(fighter.normalizedHealth, kept);
  }
}

TEST_F(LevelsTest, EverybodyEndsWithAllSkillSlotsAtTheirBest) {
  Log::Capture log;
  for (int rank = 0; rank < FighterData::MAX_RANKS_PLAYER; ++rank) {
    FighterData recruit;
    for (int level = 10 * rank; level < 50; ++level) {
      int choices = 0;
      for (auto [type, value] : FighterLevels::GetUnlocks(rank, level, false)) {
        // HasUnlock is asked before the unlock is added, so a slot counts when it first opens and
        // not when it is upgraded.
        choices += FighterLevels::IsSkill(type) && !recruit.HasUnlock(type);
        recruit.AddOrUpgradeUnlock(type, value);
      }
      EXPECT_LE(choices, 1) << "only one can be chosen at level " << level << " of rank " << rank;
    }
    for (auto type : {UnlockTypes::ActiveSkill1, UnlockTypes::ActiveSkill2, UnlockTypes::PassiveSkill1,
                      UnlockTypes::PassiveSkill2, UnlockTypes::PassiveSkill3})
      EXPECT_EQ(recruit.GetUnlockLevel(type), 3) << EnumName(type) << " of rank " << rank;
  }
  EXPECT_EQ(FighterLevels::GetUnlockLevel(0, UnlockTypes::ActiveSkill2, 0), 7);
  EXPECT_EQ(log.Count(LogLevel::Error), 0);
  EXPECT_EQ(FighterLevels::GetUnlockLevel(0, UnlockTypes::Aura, 7), -1);
  // Asking for a slot level that isn't in the table and for a rank beyond the tables makes two
  // errors in total.
  FighterLevels::GetUnlocksTable(5, false);
  EXPECT_EQ(log.Count(LogLevel::Error), 2);
}
}  // namespace
