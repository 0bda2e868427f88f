/*
 * Asks the unlock table which groups of gladiators are open, either through the level of the
 * headquarters or through a purchase. Both are kept in CurrentGame::gameData, so a test sets up
 * the game first and then queries the table. Further tests check the daily offer, that looks exist
 * for the rarities, and that the best and worst stats of the cards agree with their bars.
 */
#include <gtest/gtest.h>

#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "engine/base/log.h"
#include "engine/base/random.h"
#include "rules/gladiators/classes/FighterClasses.h"
#include "rules/gladiators/classes/FighterTypeUnlockSO.h"
#include "rules/gladiators/heroes/HeroFightersUnlocks.h"

namespace {
class UnlockGroupsTest : public testing::Test {
 protected:
  UnlockGroupsTest() { SetHeadquarters(0); }
  ~UnlockGroupsTest() override { CurrentGame::gameData = nullptr; }
  // Replaces the whole game data, so groups bought earlier in a test are forgotten as well; buy
  // after calling this.
  void SetHeadquarters(int level) {
    CurrentGame::gameData = std::make_shared<GameData>();
    CurrentGame::gameData->AddBuilding("1", std::make_shared<BuildingData>(0, 0, 0, level, GameData::HEADQUARTER_NAME));
  }
  const FighterTypeUnlockSO& table = FighterTypeUnlockSO::Get();
};

TEST_F(UnlockGroupsTest, AGroupOpensWithTheHeadquartersOrWhenBought) {
  EXPECT_EQ(table.RequiredHqLevel(UnlockGroup::NONE), FighterTypeUnlockSO::NEVER);
  int level = table.RequiredHqLevel(UnlockGroup::SP_MALE);
  SetHeadquarters(level - 1);
  EXPECT_FALSE(table.IsTypeUnlock(UnlockGroup::SP_MALE));
  SetHeadquarters(level);
  EXPECT_TRUE(table.IsTypeUnlock(UnlockGroup::SP_MALE));
  SetHeadquarters(1);
  // At headquarters level 1 the purchase has to open the group by itself and be recorded in the
  // game data.
  table.UnlockByInApp(UnlockGroup::SP_MALE);
  EXPECT_TRUE(table.IsTypeUnlock(UnlockGroup::SP_MALE));
  EXPECT_TRUE(CurrentGame::gameData->IsThisFigtherUnlockByInApp(int(UnlockGroup::SP_MALE)));
  auto looks = table.GetUnlockedFighters(1, FighterTypes::SPEAR, Rarity::R4, UnlockGroup::NONE);
  // Stops here if nothing came back, since looks[0] is read next.
  ASSERT_EQ(looks.size(), 1u);
  EXPECT_EQ(looks[0]->visualPrefab, "Varnel_Visual_1");
  EXPECT_EQ(table.GetFighterTypesAtHqLevel(1, true), (std::vector{FighterTypes::SWORD_SHIELD, FighterTypes::SPEAR}));
}

TEST_F(UnlockGroupsTest, WhatIsOfferedStaysTheSameForADayAndDisturbsNoOtherChance) {
  SetHeadquarters(4);
  EXPECT_EQ(table.SearchNextGroupToBeUnlockeByInApp(4)->unlockGroup, UnlockGroup::SP_MALE);
  Random::General().Seed(5);
  int expected = Random::General().Range(0, 1000);
  // Seeding again with 5 rewinds the general generator. If an offer drew from it, the number
  // compared with expected below would be a later one.
  Random::General().Seed(5);
  DateTime day(2026, 5, 4);
  UnlockGroup offered = table.GetRandomUnlockGroupForOffer(day);
  EXPECT_EQ(table.GetRandomUnlockGroupForOffer(day), offered);
  EXPECT_EQ(table.RandomGroupToBeUnlockeByInApp(4, 12), table.RandomGroupToBeUnlockeByInApp(4, 12));
  EXPECT_EQ(Random::General().Range(0, 1000), expected);
  // With every group bought the shop has just NONE left to offer.
  for (auto& group : table.GetUnlocksGroups()) table.UnlockByInApp(group.unlockGroup);
  EXPECT_EQ(table.GetAllUnlocksGroupsToShopOffer(), std::vector{UnlockGroup::NONE});
  EXPECT_EQ(table.GetNumberOfUnlockClassUnlocked(), int(table.GetUnlocksGroups().size()));
}

TEST_F(UnlockGroupsTest, EveryGroupHasALookForEachRarityThatStatuesGive) {
  Log::Capture log;
  for (auto& group : table.GetUnlocksGroups())
    for (int rarity = 0; rarity < 5; ++rarity) {
      auto looks = table.GetUnlockedFighters(group.unlockGroup);
      // One look of the right class with a configuration for the rarity is enough; rarity 0 is
      // reported as R1.
      EXPECT_TRUE(std::any_of(looks.begin(), looks.end(),
                              [&](auto* look) {
                                return look->gladiatorType == group.fighterType &&
                                       look->GetConfigForRarity(Rarity(rarity), false);
                              }))
          << EnumName(group.unlockGroup) << " R" << rarity + 1;
    }
  for (auto type :
       {FighterTypes::SWORD_SHIELD, FighterTypes::DUAL_WEAPON, FighterTypes::SPEAR, FighterTypes::TWO_HANDED}) {
    EXPECT_TRUE(FighterClasses::GetFighterStats(type));
    EXPECT_TRUE(Assets::Exists(FighterClasses::GetDefaultItem(type, SlotType::RightWeapon)));
  }
  EXPECT_EQ(log.Count(LogLevel::Error), 0);
  auto* brute = FighterClasses::GetFighterClass(FighterTypes::TWO_HANDED)->GetCharacterInfo("Brute_Visual_1");
  // With true as the second argument a rarity may have no configuration: R3 gives none here, R5
  // the premium one.
  EXPECT_EQ(brute->GetConfigForRarity(Rarity::R3, true), std::nullopt);
  EXPECT_EQ(brute->GetConfigForRarity(Rarity::R5, true), RaritySkinConfigs::PREMIUM);
}

// What has no bar, such as the reach of a spear, contradicts none.
TEST_F(UnlockGroupsTest, TheBestAndTheWorstStatOfACardAreThoseOfItsBars) {
  // Groups and heroes are different types with the same preview fields, hence the generic lambda.
  auto check = [](const std::string& name, const auto& kind) {
    std::map<std::string, float> bars{{"STAT_HEALTH", kind.previewLifeStat},
                                      {"STAT_MOVEMENT_POINTS", kind.previewAgility},
                                      {"STAT_DAMAGE", kind.previewOffensive},
                                      {"STAT_DEFENSE", kind.previewDefensive}};
    for (auto& [stat, bar] : bars) {
      // contains has to come first: operator[] would add the unknown stat with a bar of 0. Equal
      // bars are accepted.
      if (bars.contains(kind.bestStatKey)) EXPECT_GE(bars[kind.bestStatKey], bar) << name << " " << stat;
      if (bars.contains(kind.worstStatKey)) EXPECT_LE(bars[kind.worstStatKey], bar) << name << " " << stat;
    }
  };
  for (auto& group : table.GetUnlocksGroups()) check(EnumName(group.unlockGroup), group);
  for (auto* hero : HeroFightersUnlocks::Get().heroes) check(hero->m_name, *hero);
}
}  // namespace
