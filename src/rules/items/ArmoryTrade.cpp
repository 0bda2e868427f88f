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

bool ArmoryTrade::Sell(const Item& item) {
  QevResourcesManager* resources = QevResourcesManager::Instance;
  const auto& game = CurrentGame::gameData;
  if (!resources || !game || !CanSell(item)) return false;
  if (!game->armory.FindItem(item->id) && !game->armory.FindItemInCollection(item->id, game->armory.overflowItems))
    return false;
  game->RemoveArmoryItem(item->id);
  resources->TryAdd(ResourceTypes::GOLD, GetPrice(item), nullptr, false, true, true);
  CurrentGame::OnSaveWanted();
  return true;
}

bool ArmoryTrade::Recover(const Item& item) {
  QevResourcesManager* resources = QevResourcesManager::Instance;
  const auto& game = CurrentGame::gameData;
  if (!resources || !game || !game->armory.FindRecoverSlot(item->id)) return false;
  if (resources->TrySubstract(ResourceTypes::GOLD, GetPrice(item)) < 0) return false;
  game->RecoverArmoryItem(item->id);
  CurrentGame::OnSaveWanted();
  return true;
}
