/*
 * Checks how a save from an older build is brought up to date: version texts are compared first,
 * then gladiators, city, fame and timers are repaired. Rules supplies small fixed answers for the
 * game's tables, so expected values can be worked out by hand. Some tests run the whole update
 * through Migrate, and others call one repair directly on the shared game. UpdateVersion changes
 * the game and user in place.
 */
#include "data/migrations/DoNewVersionOperations.h"
#include "data/migrations/VersionText.h"
#include "engine/base/log.h"

namespace {
TEST(VersionText, IsComparedNumberByNumber) {
  struct Case {
    const char *newer, *older;
    bool greater;
  };
  // The first differing number decides, so in 2.1.0 against 2.0.9_7 the later 9 and 7 don't
  // matter. Missing numbers count as 0, which makes 1.3 equal to 1.3.0_0. An underscore separates
  // like a dot, so 2.2_5 is compared as 2, 2, 5.
  for (auto [newer, older, greater] : {Case{"v.2.1.0", "v.2.0.9_7", true},
                                       {"v.2.2.1_0", "v.2.2.1", false},
                                       {"v.2.2.1_1", "v.2.2.1", true},
                                       {"v.1.3", "v.1.3.0_0", false},
                                       {"v.1.3.0_1", "v.1.3", true},
                                       {"v.2.2_5", "v.2.2.1", true},
                                       {"v.1.3", "0", true},
                                       {"", "v.1.3", false},
                                       {"v.2.x.1", "v.2.0.0", true}})
    EXPECT_EQ(VersionText::IsVersionGreater(newer, older), greater) << newer << " and " << older;
  EXPECT_EQ(VersionText::GetVersions("v.1.9.0_2"), (std::vector{1, 9, 0, 2}));
  // A part that isn't a number reads as 0 and keeps its place, so the 1 after it stays third.
  EXPECT_EQ(VersionText::GetVersions("v.2.x.1"), (std::vector{2, 0, 1, 0}));
  EXPECT_EQ(VersionText::GetVersions("0"), std::vector{0});
}

// Every gladiator unlocks one active skill at once, and a utility slot at level 3.
class Rules : public MigrationRules {
 public:
  std::vector<Unlock> GetUnlocks(const FighterData&, int level) override {
    if (level == 0) return {{UnlockTypes::ActiveSkill1, 0}};
    if (level == 3) return {{UnlockTypes::UtilSlot, 0}};
    return {};
  }
  std::vector<std::string> GetRandomSkills(bool, FighterData&, int) override { return {"Charge", "Whirlwind"}; }
  void GenerateFighterFixedSkills(FighterData& fighter) override { fighter.fixedSkillsGenerated = true; }
  int MaxTraining() override { return 5; }
  void ResetTrainingLost(FighterData& fighter) override { fighter.RemoveTrainingLostDate(); }
  float GetExpProgressInOldData(const FighterData&) override { return 0.5f; }
  float GetExpOfLevelStart(const FighterData&, int level) override { return level * 101.0f; }
  int GetCityLevel(int xp) override { return xp / 100; }
  std::optional<std::vector<int>> GetXpGains(const BuildingData& building) override {
    // No value means that a kind of building has no experience table at all, which the city count
    // has to survive.
    if (building.originalPrefab == "Ruin") return std::nullopt;
    return std::vector{100, 200, 300};
  }
  // Counts the calls, and the result is true because the counter is above zero after the
  // increment.
  bool GiveBackOrbCost(const BuildingData&) override { return ++orbsBack; }
  std::vector<Division> OldLeague() override { return {{0, 100}, {100, 300}, {300, 900}}; }
  std::vector<Division> NewLeague() override { return {{0, 500}, {500, 1500}, {1500, 3000}}; }
  int orbsBack = 0;
};

class MigrationsTest : public testing::Test {
 protected:
  // Declared before the other members, so it is in force while they are built and until they are
  // destroyed.
  Log::Silence silence;
  MigrationsTest() {
    fighter->name = "Flamma";
    game.AddFighter(fighter);
  }
  bool Migrate(const std::string& from) {
    return DoNewVersionOperations(game, user, rules).UpdateVersion("v.4.0.0", from);
  }
  std::shared_ptr<BuildingData> Build(const std::string& id, const std::string& kind, int level) {
    auto building = std::make_shared<BuildingData>(0, 0, 0, level, kind);
    building->id = id;
    game.AddBuilding(id, building);
    return building;
  }
  // The game holds the same object, so tests can change the gladiator here and see the repairs on
  // it.
  std::shared_ptr<FighterData> fighter = std::make_shared<FighterData>();
  GameData game;
  UserInfo user;
  Rules rules;
};

TEST_F(MigrationsTest, RunOnlyForSavesOfOlderBuilds) {
  // The refused cases come first because all the calls share one game. Version 0 is not migrated,
  // although the comparison ranks it below real versions.
  EXPECT_FALSE(Migrate("v.4.0.0"));
  EXPECT_FALSE(Migrate("0"));
  EXPECT_TRUE(game.pendingSkillsToSelect.empty());
  EXPECT_TRUE(Migrate("v.3.9"));
  EXPECT_EQ(game.pendingSkillsToSelect.size(), 1u);
}

TEST_F(MigrationsTest, GladiatorsGetWhatTheirLevelUnlocksAndLoseWhatItDoesNot) {
  fighter->lvlData.metaLvl = 3;
  fighter->training = -2;
  fighter->AddNewSkill("Charge", false, 4);
  fighter->AddNewSkill("Whirlwind", false, 0);
  Migrate("v.3.9");
  EXPECT_TRUE(fighter->HasUnlock(UnlockTypes::UtilSlot, 0));
  // One active skill is unlocked at level 0, so Charge stays and Whirlwind goes. Charge also drops
  // from level 4 to 0.
  EXPECT_EQ(fighter->activeSkills, (FighterData::Skills{{"Charge", 0}}));
  EXPECT_EQ(fighter->training, 0);
}

TEST_F(MigrationsTest, ResistancesBecomeOne) {
  // One resistance at 3 stays 3, and two at 3 and 4 give 4. All three, at 3, 4 and 5, give one
  // skill at level 0.
  for (auto [count, level] : {std::pair{1, 3}, {2, 4}, {3, 0}}) {
    fighter->passiveSkills.clear();
    const char* names[]{"ResistanceToStunPassiveSkill", "ResistanceToBleedPassiveSkill",
                        "ResistanceToPoisonPassiveSkill"};
    for (int i = 0; i < count; ++i) fighter->AddNewSkill(names[i], true, 3 + i);
    GladiatorRepairs(game, rules).UniteResistances();
    EXPECT_EQ(fighter->passiveSkills, (FighterData::Skills{{"ResistanceToAllPassiveSkill", level}})) << count;
  }
}

TEST_F(MigrationsTest, TauntFollowsTheClass) {
  struct Case {
    FighterTypes type;
    FighterData::Skills skills;
  };
  // The replacement keeps level 2 and its name depends on the class. A spear fighter is left
  // without any.
  for (const Case& c : {Case{FighterTypes::TWO_HANDED, {{"TauntSkillDamageToAdd", 2}}},
                        {FighterTypes::SWORD_SHIELD, {{"TauntSkillBackDefense", 2}}},
                        {FighterTypes::SPEAR, {}}}) {
    fighter->type = c.type;
    fighter->activeSkills = {{"TauntSkill", 2}};
    GladiatorRepairs(game, rules).ReplaceTaunt();
    EXPECT_EQ(fighter->activeSkills, c.skills) << EnumName(c.type);
  }
}

TEST_F(MigrationsTest, TheCityCountsItsLevelsAgainAndForgetsLostStatues) {
  Build("mine", "Mine", 2);
  Build("ruin", "Ruin", 9);
  auto forge = Build("forge", "Forge", 5);
  // A bonus carries the id of its statue. No building is called gone, so that bonus must vanish
  // from all three places filled here: the game's list, the global register and the forge's own.
  for (const char* statue : {"mine", "gone"}) {
    auto bonus = std::make_shared<BonusData>(statue, BonusTypes::BUILD_TIME, 0, "");
    game.AddSculptorStatueBonus(bonus);
    game.RegisterGlobalStatueBonus(*bonus);
    forge->statuesBonuses.RegisterBonus(*bonus);
  }
  // A statue at level 0 with a task aimed at it is unfinished. It is removed along with its task,
  // and its orb cost is given back once.
  Build("half", "SculptorStatue Venus", 0);
  auto task = std::make_shared<Veltrin::TaskManaging::Task>();
  task->targetId = "half";
  game.taskSaveGame.activeTasks["t"] = task;
  Migrate("v.2.8");
  // The mine at level 2 gives 100 + 200 = 300. The forge at level 5 has just three gains and gives
  // 600, and the ruin gives nothing. The sum of 900 makes city level 9.
  EXPECT_EQ(user.xp, 300 + 600);
  EXPECT_EQ(user.lvl, 9);
  EXPECT_EQ(game.sculptorStatuesBonuses.size(), 1u);
  EXPECT_EQ(*game.globalStatueBonuses.GetBuildingsIds(BonusTypes::BUILD_TIME), std::vector<std::string>{"mine"});
  EXPECT_EQ(*forge->statuesBonuses.GetBuildingsIds(BonusTypes::BUILD_TIME), std::vector<std::string>{"mine"});
  EXPECT_EQ(rules.orbsBack, 1);
  EXPECT_TRUE(game.taskSaveGame.activeTasks.empty());
  EXPECT_FALSE(game.GetBuilding("half"));
}

TEST_F(MigrationsTest, FameIsAsFarThroughItsDivisionAsItWas) {
  struct Case {
    int division, fame, then;
  };
  for (Case c :
       {Case{0, 0, 0}, {0, 50, 250}, {1, 150, 750}, {1, 5000, 1500}, {1, 20, 500}, {2, 40000, 31000}, {2, 200, 200}}) {
    user.division = c.division, user.fame = c.fame;
    CityRepairs(game, user, rules).ChangeFameAfterClansUpdate();
    EXPECT_EQ(user.fame, c.then) << c.division << " " << c.fame;
  }
}

TEST_F(MigrationsTest, TimersChestsAndMapAreResetTogether) {
  auto& campaign = game.progress.campaignProgress["Default"];
  campaign.lastPicked = DateTime(2026, 1, 1);
  game.AddOpenChest("gold", DateTime(2026, 1, 1));
  for (auto type : {TaskTypes::PRODUCTION, TaskTypes::TRAINING_LOSS, TaskTypes::HEALING}) {
    auto task = std::make_shared<Veltrin::TaskManaging::Task>();
    task->type = type;
    // Keyed by type name, so the checks below can find a task again after the update.
    game.taskSaveGame.activeTasks[EnumName(type)] = task;
  }
  Migrate("v.2.1.9");
  EXPECT_FALSE(campaign.lastPicked.IsSet());
  EXPECT_TRUE(game.merchantChestOpeningTime.empty());
  EXPECT_EQ(game.taskSaveGame.activeTasks.size(), 2u) << "the lost training is gone";
  // A production task is cancelled but kept in the table, whereas the training loss is taken out.
  EXPECT_EQ(game.taskSaveGame.activeTasks["PRODUCTION"]->status, Veltrin::TaskManaging::Status::CANCELLED);
}
}  // namespace
