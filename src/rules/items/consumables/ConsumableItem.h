/*
 * Ties consumable data to its prefab type through CodeItem, with Find as the lookup from path to
 * prefab.
 */
#pragma once
#include "data/items/ConsumableItemData.h"
#include "rules/items/CodeItem.h"
#include "rules/items/consumables/ConsumableItemPrefab.h"

class ConsumableItem : public CodeItem<ConsumableItemData, ConsumableItemPrefab> {
 public:
  DESCRIBED_CLASS(ConsumableItem)

 protected:
  const ConsumableItemPrefab* Find(const std::string& objPath) const override;
};
