/*
 * Looks up consumable prefabs and carries out what a player does with an owned one: use, sale and
 * buying back. Each of these first checks the saved game by the item's id, so an item that has
 * left the storehouse in the meantime is not used or traded again. Selling and recovering go
 * through an Offer, which holds either a refusal or the price, and hand over the inventory change
 * as a callback to Take.
 */
#include "rules/items/consumables/QevConsumableItemManager.h"

#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "data/storage/SaveSoon.h"
#include "engine/base/log.h"
#include "engine/files/from_files.h"

namespace {
QevConsumableItemManager::Items LoadItems() {
  auto all = Assets::LoadAll<ConsumableItemPrefab>("EquipableItems/Consumables");
  // Copies the pointers into a vector of pointers to const, the form that the list is shared in.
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

// Goes through the whole list and returns the first prefab whose path or name matches, so either
// may be stored as a reference to an item.
const ConsumableItemPrefab* QevConsumableItemManager::GetItemPrefabObjectData(const std::string& item) const {
  for (const ConsumableItemPrefab* known : ConsumableList())
    if (known->path == item || known->name == item) return known;
  Log::Error("Item: {0} can't be loaded", item);
  return nullptr;
}

ConsumableItem* QevConsumableItemManager::CreateItem(Owned itemData) const {
  const ConsumableItemPrefab* kind = GetItemPrefabObjectData(itemData->objPath);
  if (!kind) return nullptr;
  ConsumableItem& item = kind->InstantiateModel().Add<ConsumableItem>();
  item.Initialize(std::move(itemData));
  return &item;
}

// An unknown item costs 0, after the lookup has logged its error.
int QevConsumableItemManager::GetCosumablePrice(const std::string& item) const {
  const ConsumableItemPrefab* known = GetItemPrefabObjectData(item);
  return known ? known->GetConsumableItemDefinition().sellPrice : 0;
}

// The order matters: the prefab is asked before the item is removed, so a refusal leaves it in the
// storehouse. An empty result means that there is nothing to tell the player, not that the item
// was used: it also comes back for an unknown prefab, without a loaded game, for a missing item,
// and when anything but a booster is given no fighter.
std::string QevConsumableItemManager::UseConsumable(const Owned& item, FighterData* fighter) const {
  const ConsumableItemPrefab* kind = GetItemPrefabObjectData(item->objPath);
  if (!kind || !CurrentGame::gameData || (!fighter && !kind->GetConsumableItemDefinition().IsBooster())) return "";
  // CanBeUsed needs a fighter, so a booster used for the whole city skips the question.
  if (std::string error = fighter ? kind->CanBeUsed(*fighter) : ""; !error.empty()) return error;
  if (!CurrentGame::gameData->inventoryConsumable.FindItem(item->id)) {
    Log::Warning("[WARNING] You are triying to use a consumable that doesn't exist in the inventory");
    return "";
  }
  // Gone and felt in the same save.
  CurrentGame::gameData->RemoveConsumableItem(item, false);
  kind->UseConsumable(fighter);
  // Asked for only after both the removal and the effect, so that no save is requested between
  // them.
  SaveSoon();
  return "";
}

Offer QevConsumableItemManager::OfferSale(const Owned& item) const {
  const auto& game = CurrentGame::gameData;
  if (!game || !game->inventoryConsumable.FindItem(item->id)) return {.refusal = {"NO_LONGER_AVAILABLE"}};
  return {.gain = {{ResourceTypes::HARD_COIN, GetCosumablePrice(item->objPath)}}};
}
// The offer is made afresh here, so the presence of the item is checked at the moment of the sale
// and not when a price was shown.
bool QevConsumableItemManager::Sell(const Owned& item) const {
  return OfferSale(item).Take("Sell Consumable", [&] { CurrentGame::gameData->RemoveConsumableItem(item, true); });
}

// Looks among the recover slots, not the inventory, since a sold item is no longer there. The cost
// uses the same price as the sale: sold for 20, it is bought back for 20.
Offer QevConsumableItemManager::OfferRecovery(const Owned& item) const {
  const auto& game = CurrentGame::gameData;
  if (!game || !game->inventoryConsumable.FindRecoverSlot(item->id)) return {.refusal = {"NO_LONGER_AVAILABLE"}};
  return {.cost = {{ResourceTypes::HARD_COIN, GetCosumablePrice(item->objPath)}}};
}
bool QevConsumableItemManager::Recover(const Owned& item) const {
  return OfferRecovery(item).Take("Recover Consumable",
                                  [&] { CurrentGame::gameData->RecoverConsumableItem(item->id); });
}
