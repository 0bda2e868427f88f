#include "items/consumables/QevConsumableItemManager.h"

#include "engine/base/log.h"
#include "engine/files/from_files.h"

namespace {
QevConsumableItemManager::Items LoadItems() {
  auto all = Assets::LoadAll<ConsumableItemPrefab>("EquipableItems/Consumables");
  return {all.begin(), all.end()};
}
}  // namespace

QevConsumableItemManager& QevConsumableItemManager::Instance() {
  static QevConsumableItemManager manager;
  return manager;
}

const QevConsumableItemManager::Items& QevConsumableItemManager::ConsumableList() const {
  static FromFiles<Items> items(LoadItems);
  return *items;
}

const ConsumableItemPrefab* QevConsumableItemManager::GetItemPrefabObjectData(const std::string& item) const {
  for (const ConsumableItemPrefab* known : ConsumableList())
    if (known->path == item || known->name == item) return known;
  Log::Error("Item: {0} can't be loaded", item);
  return nullptr;
}

int QevConsumableItemManager::GetCosumablePrice(const std::string& item) const {
  const ConsumableItemPrefab* known = GetItemPrefabObjectData(item);
  return known ? known->GetConsumableItemDefinition().sellPrice : 0;
}
