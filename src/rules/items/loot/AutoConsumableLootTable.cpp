/*
 * Supplies the consumables that the automatic table weighs, taken from the item manager's list and
 * narrowed to the wanted kinds.
 */
#include "rules/items/loot/AutoConsumableLootTable.h"

#include "rules/items/consumables/QevConsumableItemManager.h"

DESCRIBE(AutoConsumableLootTable) {
  type.Base<AutoDynamicLootTable>();
  FIELDS(consumableTypes);
}

AutoConsumableLootTable* AutoConsumableLootTable::Load() {
  return Assets::Load<AutoConsumableLootTable>("LootTables/Consumables/AutoConsumableLootTable");
}

// Builds the list anew at each call, in the manager's order. Rarity, tag and level are left to
// PrepareItemList of the base.
std::vector<const GenericItemPrefab*> AutoConsumableLootTable::LoadList() const {
  std::vector<const GenericItemPrefab*> list;
  for (const ConsumableItemPrefab* item : QevConsumableItemManager::Instance().ConsumableList()) {
    ConsumableType type = item->GetConsumableItemDefinition().type;
    bool isWanted = std::find(consumableTypes.begin(), consumableTypes.end(), type) != consumableTypes.end();
    if (consumableTypes.empty() || isWanted) list.push_back(item);
  }
  return list;
}
