/*
 * Finds the prefab of an owned consumable by asking the consumable manager, null when nothing
 * matches.
 */
#include "rules/items/consumables/ConsumableItem.h"

#include "rules/items/consumables/QevConsumableItemManager.h"

DESCRIBE(ConsumableItem) { type.Base<Component>(); }

const ConsumableItemPrefab* ConsumableItem::Find(const std::string& objPath) const {
  return QevConsumableItemManager::Instance().GetItemPrefabObjectData(objPath);
}
