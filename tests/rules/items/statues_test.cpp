/*
 * Checks what a statue costs, which gladiator classes it offers and what stat ranges it promises.
 * Price, classes and ranges depend on the headquarters level, which the tests set through a
 * building in the game data or pass in directly. Special statues look at the gladiators in the
 * city instead, supplied through a static hook.
 */
#include "data/city/BuildingData.h"
#include "rules/gladiators/FighterSurroundings.h"
#include "rules/rewards/StatueSO.h"
#include "rules/rewards/rewards_fixture.h"

namespace {
class StatuesTest : public RewardsFixture {
 protected:
  // The hook is static and one test's lambda refers to a local variable, so it must not outlive
  // that test.
  ~StatuesTest() override { FighterSurroundings::gladiatorsInCity = nullptr; }
  void SetHeadquarters(int level) {
    auto house = std::make_shared<BuildingData>();
    house->originalPrefab = CityRecords::HEADQUARTER_NAME;
    house->level = level;
    // The fixed key makes a second call replace the headquarters instead of adding another.
    game->buildings["hq"] = house;
  }
  static StatueSO Statue(std::initializer_list<int> prices) {
    StatueSO statue;
    for (int price : prices) statue.costs.push_back({ResourceTypes::GOLD, price});
    return statue;
  }
};

TEST_F(StatuesTest, ThePriceFollowsTheHeadquarters) {
  StatueSO statue = Statue({100, 200, 300});
  EXPECT_EQ(statue.GetCurrentCost().quantity, 100) << "there is none yet";
  SetHeadquarters(2);
  EXPECT_EQ(statue.GetCurrentCost().quantity, 200);
  EXPECT_EQ(log.Count(LogLevel::Error), 0);
  // There are only three prices, so level 5 gets the last one and an error is logged. Level 2
  // above took the second.
  SetHeadquarters(5);
  EXPECT_EQ(statue.GetCurrentCost().quantity, 300);
  EXPECT_TRUE(log.Has("Invalid HQ level to get statue cost"));
}

TEST_F(StatuesTest, ASpecialOneCostsHardCoinsByTheRankOfItsGladiator) {
  StatueSO statue = Statue({100, 200, 300});
  statue.equipedStatue = true;
  auto veteran = std::make_shared<FighterData>();
  FighterSurroundings::gladiatorsInCity = [&] { return std::vector{veteran}; };
  // The price list is the same, but the gladiator's level picks the entry: 10 takes the second, 21
  // the third, and 49 stays at the third with a logged message.
  for (auto [level, price] : {std::pair(10, 200), {21, 300}, {49, 300}}) {
    veteran->lvlData.metaLvl = level;
    // The extra parentheses keep the comma inside the braces from splitting the macro's arguments.
    EXPECT_EQ(statue.GetCurrentCost(), (QevResourcesCollection{ResourceTypes::HARD_COIN, price})) << level;
  }
  EXPECT_TRUE(log.Has("aout of range"));
}

TEST_F(StatuesTest, ItGivesOnlyClassesThatAreKnown) {
  SetHeadquarters(4);
  EXPECT_EQ(StatueSO().GetClassesAvailables(), (std::vector{FighterTypes::SWORD_SHIELD, FighterTypes::DUAL_WEAPON,
                                                            FighterTypes::TWO_HANDED, FighterTypes::HERO}));
  StatueSO spears;
  // Spear fighters are missing from the default list at this level, so a statue limited to them
  // has nothing to give.
  spears.availableTypes = {FighterTypes::SPEAR};
  EXPECT_TRUE(spears.GetClassesAvailables().empty());
}

TEST_F(StatuesTest, BetterStatuesPromiseBetterGladiators) {
  auto ranges = [](const char* name, int hqLevel) {
    return Assets::Load<StatueSO>(std::string("Statues/Fighter_Statue_") + name)->CalculateMinMax(hqLevel);
  };
  auto wood = ranges("Wood", 4), gold = ranges("Gold", 4), later = ranges("Wood", 12);
  EXPECT_EQ(wood["RANK"].max, 0);
  EXPECT_GT(later["RANK"].max, 0);
  for (const char* stat : {"HEALTH", "ATTACK"}) {
    EXPECT_LT(wood[stat].min, wood[stat].max) << stat;
    EXPECT_LT(wood[stat].max, gold[stat].max) << stat;
    EXPECT_LT(wood[stat].max, later[stat].max) << stat;
  }
  EXPECT_EQ(log.Count(LogLevel::Error), 0);
}
}  // namespace
