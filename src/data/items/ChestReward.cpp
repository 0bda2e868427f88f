/*
 * Describes the chest recipe types and lets their entries be written as short texts. Both text
 * forms go through AmountText::Read and differ just in the entry that they fill.
 */
#include "data/items/ChestReward.h"

#include "data/items/AmountText.h"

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
  // The misspelt ramdomContent has to match the member's name.
  FIELDS(hardCoinsContent, guaranteeCustomizationWildCard, guaranteeForgeWildCards, ramdomContent, guaranteeEquipable,
         guaranteeStatues, guaranteeForgeStone, guaranteeConsumables, guaranteeBoosters, guaranteeResources,
         highlightedItem, fixedItems);
}

bool type_detail::TextForm<ChestReward::ItemOrLootTable>::From(ChestReward::ItemOrLootTable& entry,
                                                               std::string_view text) {
  auto amount = AmountText::Read(text);
  // Filled by position: quantity, name, rarity, as the struct declares them. A text that can't be
  // read leaves the entry as it was.
  if (amount) entry = {amount->quantity, amount->what, amount->rarity};
  return amount.has_value();
}

bool type_detail::TextForm<ChestReward::ResourceAndQuantity>::From(ChestReward::ResourceAndQuantity& entry,
                                                                   std::string_view text) {
  auto amount = AmountText::Read(text);
  if (amount) entry = {amount->quantity, amount->what, amount->rarity};
  return amount.has_value();
}
