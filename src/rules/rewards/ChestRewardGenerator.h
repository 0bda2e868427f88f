#pragma once
#include "data/items/ChestReward.h"
#include "rules/rewards/RandomReward.h"
#include "rules/rewards/RewardsRegistry.h"

// Opens the recipe of a chest: its fixed things, what its loot tables come up with, and more from the table for
// everybody when that is less than was promised.
class ChestRewardGenerator {
 public:
  using Recipe = ChestReward::ChestRewardInfo;
  using Bundle = std::shared_ptr<RewardsRegistry>;
  static constexpr const char* DEFAULT_TABLE = "LootTables/InitialTable/StartTable";
  static constexpr int MAX_LOOPS = 100;  // tries for one entry
  static constexpr int MAX_BASE_METALEVEL = 60;

  // Kept in the saved game at once with storeReward; only then may it be shown. With reducesChances the tables remember
  // what they gave.
  static Bundle GenerateReward(const Recipe& chestRewardInfo, int lootMetalevel, const std::string& chestPath,
                               bool storeReward, bool reducesChances);
  static int GetNumberOfItemsInRewardChest(const Recipe& chestRewardInfo);  // as many as it promises
  // That everything in a recipe from outside exists; each fault is logged.
  static bool AreValid(const Recipe& chestRewardInfo);

  // So many things from the table. When nothing comes up for the level, the next higher one is tried.
  static void RegisterLootRewards(const std::string& table, int rolls, int metalevel, Rarity rarity,
                                  RewardsRegistry& registry, bool reduceChances);
};
