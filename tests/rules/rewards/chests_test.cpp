/*
 * Opens chests made from recipes and from the default table and looks at what they hold. A test
 * fills the recipe, mostly from text through ValueFromText, and then has ChestRewardGenerator turn
 * it into a bundle. Errors on the way are read from the log that the fixture captures.
 */
#include "rules/rewards/ChestRewardGenerator.h"
#include "rules/rewards/ItemReward.h"
#include "rules/rewards/rewards_fixture.h"

namespace {
class ChestsTest : public RewardsFixture {
 protected:
  ChestReward::ChestRewardInfo recipe;
  // Takes the recipe as it stands at the call, so a test has to fill it first.
  ChestRewardGenerator::Bundle Open(int level) {
    return ChestRewardGenerator::GenerateReward(recipe, level, "", false, true);
  }
};

TEST_F(ChestsTest, AChestHoldsAsMuchAsItPromisesAtEveryLevel) {
  ASSERT_TRUE(ValueFromText(recipe.ramdomContent,
                            "LootTables/InitialTable/StartTable 3; LootTables/InitialTable/StartTable 1 R3"));
  recipe.hardCoinsContent = 50;
  std::map<std::string, int> seen;
  for (int level = 0; level <= 70; ++level) {
    auto chest = Open(level);
    // The two table lines ask for 3 + 1 = 4 rewards, and the hard coins may come on top.
    EXPECT_GE(chest->GetTotalNumberOfRewards(false), 4) << level;
    EXPECT_TRUE(chest->rewardExist);
    // Counts lines by the type of their kind, whatever their quantity, summed over all 71 levels.
    for (auto& line : chest->GetAllRewards()) ++seen[line->kind->GetType().name];
  }
  EXPECT_GT(seen["EquipableReward"], 100);
  EXPECT_GT(seen["ConsumableReward"], 10);
  EXPECT_EQ(log.Count(LogLevel::Error), 0);
}

TEST_F(ChestsTest, TheChestOfAFightIsNeverEmpty) {
  const std::vector<RandomReward> promised = {{AssetRef<DataAsset>(std::string(ChestRewardGenerator::DEFAULT_TABLE))}};
  for (int level = 0; level < 60; ++level)
    for (int i = 0; i < 100; ++i) {
      RewardsRegistry chest;
      // Fills a registry straight from the table, without a recipe. A draw that gives nothing may
      // be rare, hence 100 chests at each of the 60 levels.
      chest.RegisterRandomRewardsHelper(promised, level);
      ASSERT_TRUE(chest.HasRewards()) << "at level " << level;
    }
}

TEST_F(ChestsTest, EverythingInARecipeIsGiven) {
  recipe.guaranteeForgeWildCards = 2;
  // The statue that does not exist stands last, so that pop_back below takes out just that one and
  // leaves a valid recipe.
  ValueFromText(recipe.guaranteeStatues, "Statues/Fighter_Statue_Silver 1; Statues/Nobody 1");
  ValueFromText(recipe.guaranteeConsumables, "Consumable Health Small 2; Consumable Health Small 1");
  ValueFromText(recipe.guaranteeResources, "Gold Reward 200");
  ValueFromText(recipe.guaranteeForgeStone, "ForgeStone Reward 3");
  ValueFromText(recipe.fixedItems, "EquipableItems/SHIELD/Shield Wood RK1 1");
  EXPECT_FALSE(ChestRewardGenerator::AreValid(recipe));
  EXPECT_TRUE(log.Has("Invalid Statue path: Statues/Nobody"));
  recipe.guaranteeStatues.pop_back();
  EXPECT_TRUE(ChestRewardGenerator::AreValid(recipe));

  EXPECT_EQ(ChestRewardGenerator::GetNumberOfItemsInRewardChest(recipe), 3);
  auto chest = ChestRewardGenerator::GenerateReward(recipe, 5, "Gift_Chest", true, true);
  std::string held;
  for (auto& line : chest->GetAllRewards())
    held += line->kind->name + " " + std::to_string(line->quantity) + " " + EnumName(line->rarity) + "\n";
  // The lines do not come in the order in which the recipe was filled: the consumables were set
  // before the resources and stand last. Two lines of the same consumable stay apart as 2 and 1.
  EXPECT_EQ(held,
            "ForgeWildCard 2 R3\nShield Wood RK1 1 R1\nFighter_Statue_Silver 1 R4\nForgeStone Reward 3 R1\n"
            "Gold Reward 200 R1\nConsumable Health Small 2 R1\nConsumable Health Small 1 R1\n");
  auto waiting = RewardsManager::GetPendingReward(chest->id);
  ASSERT_TRUE(waiting) << "kept before it is shown";
  EXPECT_EQ(waiting->chestPath, "Gift_Chest");
}
}  // namespace
