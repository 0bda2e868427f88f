#include "data/items/ChestReward.h"

DESCRIBE(ChestReward::ItemOrLootTable) {
  type.Name("ChestReward.ItemOrLootTable");
  FIELDS(quantityOrRolls, itemOrPath, rarity);
}

DESCRIBE(ChestReward::ResourceAndQuantity) {
  type.Name("ChestReward.ResourceAndQuantity");
  FIELDS(quantity, reward, rarity);
}

DESCRIBE(ChestReward::ChestRewardInfo) {
  type.Name("ChestReward.ChestRewardInfo");
  FIELDS(hardCoinsContent, guaranteeCustomizationWildCard, guaranteeForgeWildCards, ramdomContent, guaranteeEquipable,
         guaranteeStatues, guaranteeForgeStone, guaranteeConsumables, guaranteeBoosters, guaranteeResources,
         highlightedItem, fixedItems);
}
