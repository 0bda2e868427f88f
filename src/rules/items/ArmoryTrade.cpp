/*
 * Prices a piece of equipment and makes of its sale or its return an Offer, which Sell and Recover
 * take with the change to the armory as a callback. The offer is built from the current game at
 * the moment of the trade, so an item that has gone in the meantime is refused. Both directions
 * ask GetPrice, which keeps them equal.
 */
#include "rules/items/ArmoryTrade.h"

#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "data/resources/QevResourcesManager.h"
#include "rules/items/QevEquipableItemManager.h"

int ArmoryTrade::GetPrice(const Item& item) {
  auto* kind = QevEquipableItemManager::Instance().GetItemPrefabObjectData(item->objPath);
  return kind ? EquipableItem::GetItemSellValue(*item, *kind) : 0;
}
bool ArmoryTrade::CanSell(const Item& item) {
  auto* kind = QevEquipableItemManager::Instance().GetItemPrefabObjectData(item->objPath);
  return kind && !item->locked && !kind->equipmentInfo.isForgeWildCard && !CurrentGame::isSpectator;
}

Offer ArmoryTrade::OfferSale(const Item& item, bool forWhatFits) {
  const auto& game = CurrentGame::gameData;
  // What overflows the armory is the player's too, and can be sold like the rest.
  bool isOwned = game && (game->armory.FindItem(item->id) ||
                          game->armory.FindItemInCollection(item->id, game->armory.overflowItems));
  if (!isOwned || !CanSell(item)) return {.refusal = {"NO_LONGER_AVAILABLE"}};
  int price = GetPrice(item);
  QevResourcesManager* resources = QevResourcesManager::Instance;
  // With a price of 500 and room for 120, the sale brings 120.
  if (forWhatFits && resources) price = std::min(price, int(resources->GetCapacityDiff(ResourceTypes::GOLD, 0)));
  // Nothing to gain gives an empty offer, without the refusal that marks an item as gone.
  if (price <= 0) return {};
  return {.gain = {{ResourceTypes::GOLD, price}}};
}
bool ArmoryTrade::Sell(const Item& item, bool forWhatFits) {
  return OfferSale(item, forWhatFits).Take("Sell Equipment", [&] {
    CurrentGame::gameData->RemoveArmoryItem(item->id);
  });
}

Offer ArmoryTrade::OfferRecovery(const Item& item) {
  const auto& game = CurrentGame::gameData;
  if (!game || !game->armory.FindRecoverSlot(item->id)) return {.refusal = {"NO_LONGER_AVAILABLE"}};
  // Whoever lacks the gold gets nothing back: sold, spent and taken back, one sword would pay for everything.
  return {.cost = {{ResourceTypes::GOLD, GetPrice(item)}}};
}
bool ArmoryTrade::Recover(const Item& item) {
  return OfferRecovery(item).Take("Recover Equipment", [&] { CurrentGame::gameData->RecoverArmoryItem(item->id); });
}
