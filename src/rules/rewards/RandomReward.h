#pragma once
#include "rules/items/loot/GenericLootTable.h"
#include "rules/rewards/RewardCollectionMonobehavior.h"

class ItemReward;

// A loot table, or one thing, and how often a chest draws from it: "LootTables/InitialTable/StartTable 2" in files.
struct RandomReward {
  using Drawn = std::shared_ptr<RewardCollectionMonobehavior>;
  using Filter = GenericLootTable::Filter;
  static constexpr int MAX_LOOPS = 100;  // draws until an entry for a higher level is taken after all
  AssetRef<DataAsset> table;
  int rolls = 1;
  DESCRIBED(RandomReward)

  // One draw, down through the tables that tables name; none when nothing fits. With reduceChance the top table
  // remembers its pick; those below always do.
  Drawn GetReward(int lootMetaLevel, RandomItemOptions options = {}, const Filter& filter = nullptr,
                  bool reduceChance = true) const;

  // The kind of reward that an item is, one for each item until the next scene.
  static std::shared_ptr<ItemReward> LoadEquipableReward(const std::string& itemPath);
  static std::shared_ptr<ItemReward> LoadConsumableReward(const std::string& itemPath);
  static void ClearCache();
};

namespace type_detail {
template <>
struct TextForm<RandomReward> {
  static bool From(RandomReward& reward, std::string_view text);
};
}  // namespace type_detail
