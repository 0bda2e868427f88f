#pragma once
#include "data/items/ItemSlot.h"
#include "engine/base/event.h"

// Items in an ordered list of typed slots. With its overflow on, it also takes what finds no slot, and hands it on as
// slots become free. What was removed as recoverable waits until it is bought back or forgotten.
template <class T>
class Inventory {
 public:
  using ItemPtr = std::shared_ptr<T>;
  using Slot = ItemSlot<T>;
  using SlotPtr = std::shared_ptr<Slot>;
  using Slots = std::vector<SlotPtr>;

  bool overflowEnabled = false;
  Slots standardInventory;
  Slots overflowItems;
  Slots recoverItems;
  Slots reservedSlots;

  // With the slot or overflow entry that took the item, or that gave it away and may hold another by now.
  Event<Slot&> OnItemAdded;
  Event<Slot&> OnItemRemoved;

  // The item managers plug in: where an item of that path belongs, and who remembers freshly granted items.
  static std::function<SlotType(const std::string& objPath)> slotTypeOf;
  static std::function<void(const ItemPtr&)> onNewItem;

  // Makes the slots, unless there are some already.
  void Init(int genericSlots, bool enableOverflow);
  void Init(const std::vector<std::pair<SlotType, int>>& startingSlots, bool enableOverflow);
  void AddSlots(int quantity) { AddSlots(SlotType::Generic, quantity); }
  void AddSlots(SlotType type, int quantity);

  // False when there is no room: nothing was stored.
  bool AddItem(ItemPtr item, bool isNew = false);
  bool AddItem(ItemPtr item, SlotType slot, bool isNew = false);
  void RemoveItem(ItemPtr item, bool canBeRecovered);
  void RemoveItem(const std::string& id);  // stays recoverable
  void RemoveFromStandardInventory(Slot& slot, bool canBeRecovered);
  void TryResolveOverflow(Slot& freed);
  void RecoverItem(const std::string& id);

  SlotPtr SearchFreeSlot(SlotType slot) const;
  SlotType GetSlotType(const std::string& objPath) const;
  // Below 0 when more was reserved than is free.
  int GetFreeSlotsCount(SlotType slot) const;
  bool HasEnoughSpace(SlotType slot, int quantity) const { return GetFreeSlotsCount(slot) >= quantity; }

  std::vector<ItemPtr> GetAllItemsFromCollection(Slots& collection);
  std::vector<ItemPtr> GetAllItems(bool includeOverflow = false);
  std::vector<ItemPtr> GetAllOverflowItems() { return GetAllItemsFromCollection(overflowItems); }
  std::vector<ItemPtr> GetAllRecoverItems() { return GetAllItemsFromCollection(recoverItems); }
  std::vector<ItemPtr> FilterItems(const std::function<bool(const T&)>& filter, bool includeOverflow) const;
  std::vector<ItemPtr> FindItemsOfPrefab(const std::string& objPath) const;  // one at most
  std::vector<ItemPtr> FindItemsBySlotType(SlotType type) const;             // Generic: all
  ItemPtr FindItem(const std::string& id) const;
  ItemPtr FindItemInCollection(const std::string& id, const Slots& collection) const;
  SlotPtr FindSlot(const ItemPtr& item) const { return FindSlotInCollection(item, standardInventory); }
  SlotPtr FindSlot(const std::string& id) const { return FindSlotInCollection(id, standardInventory); }
  SlotPtr FindSlotInCollection(const ItemPtr& item, const Slots& collection) const;
  SlotPtr FindSlotInCollection(const std::string& id, const Slots& collection) const;
  SlotPtr FindRecoverSlot(const std::string& id) const { return FindSlotInCollection(id, recoverItems); }
  Slots GetSlotsByType(SlotType type, bool onlyEmpty, const Slots* collection = nullptr) const;

  // Reserved places count as taken for questions, never for additions.
  void ReserveSlot(SlotType slot) { reservedSlots.push_back(std::make_shared<Slot>(slot)); }
  void ClearAllReservedSlots() { reservedSlots.clear(); }
  void ClearRecoverItems() { recoverItems.clear(); }

 private:
  void Remove(SlotPtr standard, SlotPtr overflow, const std::string& id, bool canBeRecovered);
  DESCRIBED(Inventory)
};
