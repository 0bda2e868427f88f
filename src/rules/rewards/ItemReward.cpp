/*
 * Puts items into the armory or the storehouse, one record at a time, for as long as there is
 * room. ItemReward holds the shared steps and leaves the item, the free places and the adding to
 * its two kinds, which work on the player's belongings. CanApplyReward tells beforehand whether
 * there is room, ReserveSpace can hold places, and ApplyReward reports how many items really went
 * in.
 */
#include "rules/rewards/ItemReward.h"

#include "core/texts/VeltrinLocalization.h"
#include "data/player/BelongingsRecords.h"
#include "data/player/CurrentGame.h"
#include "engine/base/log.h"
#include "rules/items/QevEquipableItemManager.h"

DESCRIBE(ItemReward) { type.Base<RewardSO>(); }
DESCRIBE(EquipableReward) {
  type.Base<ItemReward>();
  FIELDS(itemPrefab);
}
DESCRIBE(ConsumableReward) {
  type.Base<ItemReward>();
  FIELDS(itemPrefab);
}

// Reserves no more than is free: with 2 free places and a quantity of 5, two are reserved. The
// count is taken once, before the loop, so that the reservations themselves can't change it.
void ItemReward::ReserveSpace(const RewardCollection& reward) {
  if (!Item() || !CurrentGame::gameData || HasUnlimitedSpace()) return;
  for (int places = std::min(GetFreeSlotsCount(), reward.quantity); places > 0; --places) ReservePlace();
}

void ItemReward::ReleaseReservedSpace() {
  if (!CurrentGame::gameData) return;
  CurrentGame::Belongings().ClearArmoryReservedSlots();
  CurrentGame::Belongings().ClearConsumableReservedSlots();
}

int ItemReward::ApplyReward(const RewardCollection& reward, bool, Object*) {
  // Item has to be tested before HasUnlimitedSpace, since EquipableReward reads its prefab there
  // without a test.
  if (!Item()) {
    Log::Error("[ERROR] Can't apply a consumable reward if itemPrefab isn't set");
    return 0;
  }
  if (!CurrentGame::gameData) return 0;
  int given = 0;
  // Room is asked for again before each item, so 5 items with 3 free places give 3; RewardLine
  // then keeps the other 2.
  while (given < reward.quantity && (HasUnlimitedSpace() || GetFreeSlotsCount() > 0)) {
    AddOne();
    ++given;
  }
  return given;
}

std::string ItemReward::CanApplyReward(const RewardCollection& reward, bool force) const {
  if (!Item() || !CurrentGame::gameData || HasUnlimitedSpace()) return "";
  int free = GetFreeSlotsCount();
  // With force one free place is enough: 3 free places refuse a quantity of 5, but pass it when
  // forced, and ApplyReward gives what fits.
  if (free >= (force ? 1 : reward.quantity)) return "";
  return VeltrinLocalization::Get(FullErrorKey(), {GetLocalizedName()});
}

std::string ItemReward::GetLocalizedName() const {
  return Item() ? VeltrinLocalization::Get(Item()->GetItemDefinition().itemKey) : "";
}
std::string ItemReward::GetModel() const { return Item() ? Item()->GetItemDefinition().model : ""; }
Rarity ItemReward::GetRarity() const { return Item() ? Item()->GetRarity() : Rarity::R1; }

EquipableReward::EquipableReward(const std::string& itemPath) : itemPrefab(itemPath) {
  // Without a slash rfind gives npos, and npos + 1 wraps to 0, so the whole path becomes the name.
  name = itemPath.substr(itemPath.rfind('/') + 1);
  if (!itemPrefab)
    Log::Error("[ERROR] Item prefab not found in: {0} when trying to create a EquipableReward", itemPath);
}

std::string EquipableReward::GetSprite() const {
  static const std::map<EquipableType, std::string> icons = {{EquipableType::ONEHAND, "sword"},
                                                             {EquipableType::SHIELD, "shield"},
                                                             {EquipableType::TWOHANDS, "two-handed-sword"},
                                                             {EquipableType::DUAL, "dual-swords"},
                                                             {EquipableType::SPEAR, "spear"},
                                                             {EquipableType::HELMET, "helmet"},
                                                             {EquipableType::FORGEWILDCARD, "forge-blank"},
                                                             {EquipableType::SCRAP, "hammer"}};
  // The asset's own sprite wins; a type without an icon, or a missing prefab, ends at the star.
  auto icon = itemPrefab ? icons.find(itemPrefab->equipmentInfo.type) : icons.end();
  return !sprite.empty() ? sprite : icon == icons.end() ? "star" : icon->second;
}

bool EquipableReward::HasUnlimitedSpace() const { return itemPrefab->equipmentInfo.isForgeWildCard; }
int EquipableReward::GetFreeSlotsCount() const {
  return CurrentGame::Belongings().armory.GetFreeSlotsCount(itemPrefab->equipmentInfo.slotType);
}
void EquipableReward::ReservePlace() const { CurrentGame::Belongings().ReserveSpaceForArmoryItem(); }

void EquipableReward::AddOne() const {
  QevEquipableItemManager::Instance();  // remembers new items
  auto item = std::make_shared<EquipableItemData>(itemPrefab.Path());
  SlotType slot = itemPrefab->equipmentInfo.slotType;
  // Wildcards are added by another call, matching the check that spared them the search for a free
  // place.
  if (HasUnlimitedSpace())
    CurrentGame::Belongings().AddForgeWildcard(item, slot, true);
  else
    CurrentGame::Belongings().AddArmoryItem(item, slot, true);
}

ConsumableReward::ConsumableReward(const std::string& itemPath) : itemPrefab(itemPath) {
  name = itemPath.substr(itemPath.rfind('/') + 1);
  if (!itemPrefab)
    Log::Error("[ERROR] Item prefab not found in: {0} when trying to create a ConsumableReward", itemPath);
}

std::string ConsumableReward::GetSprite() const {
  return !sprite.empty() ? sprite : itemPrefab ? itemPrefab->consumableIcon : "potion";
}
// Consumables share the generic slots, so the item itself doesn't matter here.
int ConsumableReward::GetFreeSlotsCount() const {
  return CurrentGame::Belongings().inventoryConsumable.GetFreeSlotsCount(SlotType::Generic);
}
void ConsumableReward::ReservePlace() const { CurrentGame::Belongings().ReserveSpaceForConsumableItem(); }
void ConsumableReward::AddOne() const {
  CurrentGame::Belongings().AddConsumableItem(std::make_shared<ConsumableItemData>(itemPrefab.Path()), true);
}
