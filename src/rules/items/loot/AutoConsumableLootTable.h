#pragma once
#include "data/enums/ConsumableType.h"
#include "rules/items/loot/AutoDynamicLootTable.h"

// The automatic table over consumables of some kinds.
class AutoConsumableLootTable : public AutoDynamicLootTable {
 public:
  std::vector<ConsumableType> consumableTypes;  // none: all
  static AutoConsumableLootTable* Load();       // the one for everybody
  DESCRIBED_CLASS(AutoConsumableLootTable)

 protected:
  std::vector<const GenericItemPrefab*> LoadList() const override;
};
