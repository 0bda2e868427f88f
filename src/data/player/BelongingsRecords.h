#pragma once
#include "data/items/ActiveBoosterData.h"
#include "data/items/ConsumableItemData.h"
#include "data/items/EquipableItemData.h"
#include "data/items/Inventory.h"
#include "data/items/SaveableRegistry.h"
#include "data/items/TintInventoryItem.h"

// The part of a saved game that keeps what the player owns and what waits to be claimed.
struct BelongingsRecords {
  static constexpr int MAX_PENDING_REWARDS = 99;  // chests; gifts do not count
  using Equipable = std::shared_ptr<EquipableItemData>;
  using Consumable = std::shared_ptr<ConsumableItemData>;
  using Bundle = std::shared_ptr<SaveableRegistry>;
  using Booster = std::shared_ptr<ActiveBoosterData>;

  Inventory<EquipableItemData> armory;
  Inventory<EquipableItemData> forgeWildcards;
  Inventory<ConsumableItemData> inventoryConsumable;
  std::vector<Bundle> pendingRewards;  // oldest first
  std::vector<Bundle> pendingRewardsFromGifts;
  OrderedMap<std::string, OrderedMap<std::string, int>> lootItemsHaveBeenChosen;  // draws by table and item
  OrderedMap<std::string, DateTime> merchantChestOpeningTime;
  std::vector<Booster> activeBoosters;
  std::vector<TintInventoryItem> inventoryOfTints;
  bool hasAccountGift = false;  // for the first account that leads to this city

  Event<bool> OnPendingRewardsModified;  // true when a bundle was removed
  static bool m_limitRewards;            // developers switch the limit off

  void InitArmory(int slots, bool enableOverflow) { armory.Init(slots, enableOverflow); }
  void AddArmorySlots(int slots) { armory.AddSlots(slots); }
  void AddArmorySlots(SlotType type, int slots) { armory.AddSlots(type, slots); }
  bool AddArmoryItem(Equipable item, bool isNew) { return armory.AddItem(std::move(item), isNew); }
  bool AddArmoryItem(Equipable item, SlotType slot, bool isNew) { return armory.AddItem(std::move(item), slot, isNew); }
  void RemoveArmoryItem(const Equipable& item, bool canBeRecovered) { armory.RemoveItem(item, canBeRecovered); }
  void RemoveArmoryItem(const std::string& id) { armory.RemoveItem(id); }
  void RecoverArmoryItem(const std::string& id) { armory.RecoverItem(id); }
  void ClearArmoryRecoverItems() { armory.ClearRecoverItems(); }
  void ReserveSpaceForArmoryItem() { armory.ReserveSlot(SlotType::Generic); }
  void ClearArmoryReservedSlots() { armory.ClearAllReservedSlots(); }
  void AddForgeWildcard(Equipable item, SlotType slot, bool isNew);  // there is always room for one more
  void RemoveForgeWildCard(const Equipable& item, bool canBeRecovered) {
    forgeWildcards.RemoveItem(item, canBeRecovered);
  }

  void InitInventoryConsumable(int slots, bool enableOverflow) { inventoryConsumable.Init(slots, enableOverflow); }
  void AddConsumableSlots(int slots) { inventoryConsumable.AddSlots(slots); }
  bool AddConsumableItem(Consumable item, bool isNew) { return inventoryConsumable.AddItem(std::move(item), isNew); }
  void RemoveConsumableItem(const Consumable& item, bool canBeRecovered);
  void RecoverConsumableItem(const std::string& id) { inventoryConsumable.RecoverItem(id); }
  void ClearConsumableRecoverItems() { inventoryConsumable.ClearRecoverItems(); }
  void ReserveSpaceForConsumableItem() { inventoryConsumable.ReserveSlot(SlotType::Generic); }
  void ClearConsumableReservedSlots() { inventoryConsumable.ClearAllReservedSlots(); }

  // Adds or, below 0, spends uses of a tint. An empty bottle is thrown away.
  void AddTintToInventory(const std::string& key, int uses, TintType type);

  std::vector<Booster>& GetActiveBoosters() { return activeBoosters; }
  void AddActiveBooster(Booster booster);
  void RemoveActiveBooster(const Booster& booster) { std::erase(activeBoosters, booster); }

  int FindItemPoppedCount(const std::string& table, const std::string& item) const;
  void AddItemChosen(const std::string& table, const std::string& item) { ++lootItemsHaveBeenChosen[table][item]; }
  void RemoveItemChosen(const std::string& table, const std::string& item, int count);
  void ResetLootTablesCounters() { lootItemsHaveBeenChosen.clear(); }

  // A bundle without an id is given one; a known id replaces the old bundle in its place.
  void StorePendingReward(const Bundle& bundle, bool limitMaxRewards);
  Bundle GetPendingReward(const std::string& id, bool isAGift, int& index) const;  // none and -1
  bool IsRewardRegistryAlreadyStored(const std::string& id, bool isAGift) const;
  Bundle GetFirstPendingReward(bool isAGift) const;  // none when nothing waits
  void RemoveRewardsReigstry(const std::string& id, bool isAGift);
  void LimitPendingRewards();
  void ClearAllPendingRewards();
  void TriggerRewardsModified() { OnPendingRewardsModified(false); }

  void AddOpenChest(const std::string& key, DateTime date);
  void DeleteOpenChest(const std::string& key) { merchantChestOpeningTime.erase(key); }
  // Seconds until the chest can be opened again; below 0 once that has passed, 0 for one never opened.
  double TimeToOpenChest(const std::string& key, DateTime now, double hoursToOpen) const;
};
