#pragma once
#include "data/enums/Rarity.h"

// Recipes of chests, as offers, daily rewards, gifts and events carry them.
struct ChestReward {
  struct ItemOrLootTable {
    int quantityOrRolls = 0;
    std::string itemOrPath;
    Rarity rarity = Rarity::NONE;  // NONE: any
    DESCRIBED(ItemOrLootTable)
  };

  struct ResourceAndQuantity {
    int quantity = 0;
    std::string reward;  // the reward kind's name or path
    Rarity rarity = Rarity::NONE;
    DESCRIBED(ResourceAndQuantity)
  };

  struct ChestRewardInfo {
    using Items = std::vector<ItemOrLootTable>;
    int hardCoinsContent = 0;
    int guaranteeCustomizationWildCard = 0;
    int guaranteeForgeWildCards = 0;
    Items ramdomContent;       // loot tables to roll
    Items guaranteeEquipable;  // loot tables whose every roll gives an item
    Items guaranteeStatues;
    Items guaranteeForgeStone;
    Items guaranteeConsumables;
    Items guaranteeBoosters;
    std::vector<ResourceAndQuantity> guaranteeResources;
    Items highlightedItem;  // consumables that the offer windows show large
    Items fixedItems;
    void TryAddResource(const ResourceAndQuantity& resource) { guaranteeResources.push_back(resource); }
    DESCRIBED(ChestRewardInfo)
  };
};

namespace type_detail {
// See AmountText.
template <>
struct TextForm<ChestReward::ItemOrLootTable> {
  static bool From(ChestReward::ItemOrLootTable& entry, std::string_view text);
};
template <>
struct TextForm<ChestReward::ResourceAndQuantity> {
  static bool From(ChestReward::ResourceAndQuantity& entry, std::string_view text);
};
}  // namespace type_detail
