/*
 * Keeps the list of consumables and uses them up. Prices and use both go through the same search,
 * so an unknown item is logged there and the callers only have to bear its absence.
 */
#include "items/consumables/QevConsumableItemManager.h"

#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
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
  // Path and name are compared in one pass, so the first item that matches either is taken.
  for (const ConsumableItemPrefab* known : ConsumableList())
    if (known->path == item || known->name == item) return known;
  Log::Error("Item: {0} can't be loaded", item);
  return nullptr;
}

int QevConsumableItemManager::GetCosumablePrice(const std::string& item) const {
  const ConsumableItemPrefab* known = GetItemPrefabObjectData(item);
  return known ? known->GetConsumableItemDefinition().sellPrice : 0;
}

std::string QevConsumableItemManager::UseConsumable(const Owned& item, FighterData* fighter) const {
  const ConsumableItemPrefab* kind = GetItemPrefabObjectData(item->objPath);
  // An item that isn't a booster needs a gladiator; without one nothing is taken and the key is
  // empty.
  if (!kind || !CurrentGame::gameData || (!fighter && !kind->GetConsumableItemDefinition().IsBooster())) return "";
  // Asked before the item is removed, so a refusal leaves it in the storehouse.
  if (std::string error = fighter ? kind->CanBeUsed(*fighter) : ""; !error.empty()) return error;
  // The caller may still hold an item that has already been used; the id decides whether it is
  // there.
  if (!CurrentGame::gameData->inventoryConsumable.FindItem(item->id)) {
    Log::Warning("[WARNING] You are triying to use a consumable that doesn't exist in the inventory");
    return "";
  }
  // Gone and felt in the same save.
  CurrentGame::gameData->RemoveConsumableItem(item, false);
  kind->UseConsumable(fighter);
  CurrentGame::OnSaveWanted();
  return "";
}
