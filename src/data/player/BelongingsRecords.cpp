/*
 * Keeps the player's belongings and unclaimed rewards consistent as they are added, used up and
 * removed. Rewards live in two lists, one for gifts and one for the rest, and the isAGift flag
 * chooses between them throughout. Only the list without gifts is held to a limit. Changes to the
 * rewards end in OnPendingRewardsModified, which can fire twice in one call when the limit also
 * removes something.
 */
#include "data/player/BelongingsRecords.h"

#include "data/storage/SaveSoon.h"
#include "engine/base/guid.h"
#include "engine/base/log.h"

bool BelongingsRecords::m_limitRewards = true;

void BelongingsRecords::AddForgeWildcard(Equipable item, SlotType slot, bool isNew) {
  if (!forgeWildcards.HasEnoughSpace(slot, 1)) forgeWildcards.AddSlots(1);
  forgeWildcards.AddItem(std::move(item), slot, isNew);
}

void BelongingsRecords::RemoveConsumableItem(const Consumable& item, bool canBeRecovered) {
  inventoryConsumable.RemoveItem(item, canBeRecovered);
}

void BelongingsRecords::AddTintToInventory(const std::string& key, int uses, TintType type) {
  auto owned = std::find_if(inventoryOfTints.begin(), inventoryOfTints.end(),
                            [&](const TintInventoryItem& tint) { return tint.key == key; });
  if (owned == inventoryOfTints.end()) {
    // Spending a tint that is not owned does nothing. For an owned one the given type is ignored;
    // 3 uses and -3 leave 0, and the entry goes.
    if (uses > 0) inventoryOfTints.push_back({key, uses, type});
    return;
  }
  owned->uses += uses;
  if (owned->uses < 1) inventoryOfTints.erase(owned);
}

void BelongingsRecords::AddActiveBooster(Booster booster) {
  activeBoosters.push_back(std::move(booster));
  SaveAndUploadSoon();
}

int BelongingsRecords::FindItemPoppedCount(const std::string& table, const std::string& item) const {
  auto counts = lootItemsHaveBeenChosen.find(table);
  if (counts == lootItemsHaveBeenChosen.end()) return 0;
  auto count = counts->second.find(item);
  return count == counts->second.end() ? 0 : count->second;
}

void BelongingsRecords::RemoveItemChosen(const std::string& table, const std::string& item, int count) {
  // Looked up first because the brackets below would create empty entries for unknown names.
  if (!lootItemsHaveBeenChosen.contains(table) || !lootItemsHaveBeenChosen[table].contains(item)) return;
  lootItemsHaveBeenChosen[table][item] -= count;
}

void BelongingsRecords::StorePendingReward(const Bundle& bundle, bool limitMaxRewards) {
  if (!bundle) return Log::Error("[ERROR] You can't register a null rewardRegistry");
  int index = -1;
  // Only the index is wanted. An empty id finds nothing, so such a bundle is appended under its
  // new id, which the caller sees too, as the bundle is shared.
  GetPendingReward(bundle->id, bundle->isAGift, index);
  if (bundle->id.empty()) bundle->id = NewGuid();
  auto& list = bundle->isAGift ? pendingRewardsFromGifts : pendingRewards;
  if (index >= 0)
    list[index] = bundle;
  else
    list.push_back(bundle);
  // The new bundle can itself be dropped: with 99 paid ones before it and itself unpaid, it is the
  // only one that may go.
  if (limitMaxRewards && !bundle->isAGift) LimitPendingRewards();
  OnPendingRewardsModified(false);
}

BelongingsRecords::Bundle BelongingsRecords::GetPendingReward(const std::string& id, bool isAGift, int& index) const {
  auto& list = isAGift ? pendingRewardsFromGifts : pendingRewards;
  // The loop variable is the caller's index, so on a match it already holds the position.
  for (index = 0; index < int(list.size()); ++index)
    if (!id.empty() && list[index]->id == id) return list[index];
  index = -1;
  return nullptr;
}

bool BelongingsRecords::IsRewardRegistryAlreadyStored(const std::string& id, bool isAGift) const {
  int index;
  return GetPendingReward(id, isAGift, index) != nullptr;
}

BelongingsRecords::Bundle BelongingsRecords::GetFirstPendingReward(bool isAGift) const {
  auto& list = isAGift ? pendingRewardsFromGifts : pendingRewards;
  return list.empty() ? nullptr : list.front();
}

void BelongingsRecords::RemoveRewardsReigstry(const std::string& id, bool isAGift) {
  if (!IsRewardRegistryAlreadyStored(id, isAGift))
    return Log::Error("[ERROR] Rewards reigstry: {0} can't be found in pendings rewards collection. Can't be removed",
                      id);
  std::erase_if(isAGift ? pendingRewardsFromGifts : pendingRewards,
                [&](const Bundle& bundle) { return bundle->id == id; });
  if (!isAGift) LimitPendingRewards();
  OnPendingRewardsModified(true);
}

// The oldest go first, but nothing that was paid for.
void BelongingsRecords::LimitPendingRewards() {
  // The cast matters, as an unsigned size below 99 would wrap round to a huge number.
  int surplus = int(pendingRewards.size()) - MAX_PENDING_REWARDS;
  if (!m_limitRewards || surplus <= 0) return;
  // The payment test must come first, so that paid bundles do not use up the surplus. With 102
  // bundles, the 3 oldest unpaid go; with only 2 unpaid, 100 stay.
  std::erase_if(pendingRewards, [&](const Bundle& bundle) { return !bundle->isPayment && surplus-- > 0; });
  TriggerRewardsModified();
}

void BelongingsRecords::ClearAllPendingRewards() {
  pendingRewards.clear();
  TriggerRewardsModified();
}

void BelongingsRecords::AddOpenChest(const std::string& key, DateTime date) {
  merchantChestOpeningTime.erase(key);
  merchantChestOpeningTime[key] = date;
}

double BelongingsRecords::TimeToOpenChest(const std::string& key, DateTime now, double hoursToOpen) const {
  auto opened = merchantChestOpeningTime.find(key);
  if (opened == merchantChestOpeningTime.end()) return 0;
  // With 4 hours to wait and the chest opened 1 hour ago, 14400 - 3600 leaves 10800 seconds.
  return hoursToOpen * 3600 - (now - opened->second).TotalSeconds();
}
