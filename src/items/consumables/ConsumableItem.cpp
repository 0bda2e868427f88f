/*
 * Lets a component look up its kind of consumable through the one manager, by path or name.
 */
#include "items/consumables/ConsumableItem.h"

#include "items/consumables/QevConsumableItemManager.h"

DESCRIBE(ConsumableItem) { type.Base<Component>(); }

const ConsumableItemPrefab* ConsumableItem::Find(const std::string& objPath) const {
  return QevConsumableItemManager::Instance().GetItemPrefabObjectData(objPath);
}
