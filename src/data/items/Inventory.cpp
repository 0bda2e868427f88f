/*
 * Keeps shared items in typed slots and passes them between the standard slots, the overflow and
 * the recoverable entries. Adding fills a free slot or, if allowed, makes an overflow entry.
 * Removing empties the slot, may keep a recoverable entry and then refills the slot from the
 * overflow. Standard slots outlive their items, while overflow and recover entries exist for the
 * item they hold. Reservations enter just into the count of free slots. The macro at the end
 * instantiates it all for each item type.
 */
#include "data/items/Inventory.h"

#include "data/items/ConsumableItemData.h"
#include "data/items/EquipableItemData.h"
#include "engine/base/log.h"

// One hook per item type, shared by all inventories of that type.
template <class T>
std::function<SlotType(const std::string&)> Inventory<T>::slotTypeOf;
template <class T>
std::function<void(const std::shared_ptr<T>&)> Inventory<T>::onNewItem;

template <class T>
void Inventory<T>::Init(int genericSlots, bool enableOverflow) {
  Init({{SlotType::Generic, genericSlots}}, enableOverflow);
}

// Existing slots win: a second call with other counts adds none, but it still sets the overflow
// switch.
template <class T>
void Inventory<T>::Init(const std::vector<std::pair<SlotType, int>>& startingSlots, bool enableOverflow) {
  if (standardInventory.empty())
    for (auto [type, quantity] : startingSlots) AddSlots(type, quantity);
  overflowEnabled = enableOverflow;
}

template <class T>
void Inventory<T>::AddSlots(SlotType type, int quantity) {
  for (int i = 0; i < quantity; ++i) standardInventory.push_back(std::make_shared<Slot>(type));
}

// The item must not be null. Its slot type is read before the move, which leaves the pointer
// empty.
template <class T>
bool Inventory<T>::AddItem(ItemPtr item, bool isNew) {
  SlotType slot = GetSlotType(item->objPath);
  return AddItem(std::move(item), slot, isNew);
}

template <class T>
bool Inventory<T>::AddItem(ItemPtr item, SlotType slot, bool isNew) {
  if (item->objPath.empty())
    Log::Error("You are trying yo add a item which objPath is null or empty in the slot: {0} isNew: {1}",
               EnumName(slot), isNew);
  if (isNew && onNewItem) onNewItem(item);
  // The search ignores reservations, so a reserved place can be filled here.
  SlotPtr place = SearchFreeSlot(slot);
  if (place) {
    place->itemData = std::move(item);
  } else {
    Log::Info("Inventory is Full for the slot type '{0}'", EnumName(slot));
    if (!overflowEnabled) return false;
    // The entry keeps the wanted type, by which TryResolveOverflow later matches it to a freed
    // slot.
    place = overflowItems.emplace_back(std::make_shared<Slot>(slot, std::move(item)));
  }
  OnItemAdded(*place);
  return true;
}

// A null item finds no slot in either list, so nothing is removed.
template <class T>
void Inventory<T>::RemoveItem(ItemPtr item, bool canBeRecovered) {
  Remove(FindSlot(item), FindSlotInCollection(item, overflowItems), item ? item->id : "", canBeRecovered);
}

template <class T>
void Inventory<T>::RemoveItem(const std::string& id) {
  Remove(FindSlot(id), FindSlotInCollection(id, overflowItems), id, true);
}

// Takes what the two lookups found. The standard slot goes first, and the overflow is touched just
// when there is none. Without overflow, an unknown item is passed over silently.
template <class T>
void Inventory<T>::Remove(SlotPtr standard, SlotPtr overflow, const std::string& id, bool canBeRecovered) {
  if (standard) {
    RemoveFromStandardInventory(*standard, canBeRecovered);
    OnItemRemoved(*standard);
    return;
  }
  if (!overflowEnabled) return;
  if (!overflow) return Log::Error("Item not found {0}", id);
  if (canBeRecovered) recoverItems.push_back(std::make_shared<Slot>(overflow->type, overflow->itemData));
  // The list lets go of the entry, but the pointer held here keeps it alive, item included, for
  // the event.
  std::erase(overflowItems, overflow);
  OnItemRemoved(*overflow);
}

template <class T>
void Inventory<T>::RemoveFromStandardInventory(Slot& slot, bool canBeRecovered) {
  // A new slot object is stored because the standard one stays in the list and is emptied next.
  if (canBeRecovered) recoverItems.push_back(std::make_shared<Slot>(slot.type, slot.itemData));
  slot.itemData = nullptr;
  if (overflowEnabled) TryResolveOverflow(slot);
}

// Moves one waiting item at most into the freed slot, which must be empty or its item would be
// overwritten. A Generic slot takes the oldest entry; a typed slot takes the first entry of its
// own type or of type Generic. No event is raised for the move.
template <class T>
void Inventory<T>::TryResolveOverflow(Slot& freed) {
  // Entries without an item go first, or one of them could be picked and leave the slot empty.
  std::erase_if(overflowItems, [](const SlotPtr& s) { return !s->itemData; });
  for (size_t i = 0; i < overflowItems.size(); ++i) {
    Slot& waiting = *overflowItems[i];
    if (freed.type != SlotType::Generic && !waiting.Accepts(freed.type)) continue;
    freed.itemData = waiting.itemData;
    // The item is copied out before this, since erasing may destroy the entry that waiting refers
    // to. Returning at once keeps the shifted indexes out of use.
    overflowItems.erase(overflowItems.begin() + i);
    return;
  }
}

template <class T>
void Inventory<T>::RecoverItem(const std::string& id) {
  if (!overflowEnabled) return Log::Warning("Overflow is not enabled for this inventory");
  SlotPtr entry = FindRecoverSlot(id);
  if (!entry) return Log::Error("[ERROR] ItemSlot is null for item id: {0}", id);
  // With the overflow on, this finds a place in any case, so the entry can be dropped afterwards.
  // The slot type is worked out anew from the path, and the item doesn't count as new.
  AddItem(entry->itemData, false);
  std::erase(recoverItems, entry);
}

// List order decides: with a free Generic slot ahead of a free typed one, the Generic slot is
// taken. A search for Generic finds Generic slots alone.
template <class T>
std::shared_ptr<ItemSlot<T>> Inventory<T>::SearchFreeSlot(SlotType slot) const {
  for (const SlotPtr& s : standardInventory)
    if (!s->itemData && s->Accepts(slot)) return s;
  return nullptr;
}

// Without the hook, everything belongs in Generic slots.
template <class T>
SlotType Inventory<T>::GetSlotType(const std::string& objPath) const {
  return slotTypeOf ? slotTypeOf(objPath) : SlotType::Generic;
}

// A Generic reservation counts against every type. Three free slots that accept the type and one
// such reservation give 2.
template <class T>
int Inventory<T>::GetFreeSlotsCount(SlotType slot) const {
  auto accepts = [&](const SlotPtr& s) { return !s->itemData && s->Accepts(slot); };
  return int(std::count_if(standardInventory.begin(), standardInventory.end(), accepts) -
             std::count_if(reservedSlots.begin(), reservedSlots.end(), accepts));
}

template <class T>
std::vector<std::shared_ptr<T>> Inventory<T>::GetAllItemsFromCollection(Slots& collection) {
  // The lists are told apart by address, so a copy of one isn't tidied. Empty standard slots are
  // places and stay.
  if (overflowEnabled && (&collection == &overflowItems || &collection == &recoverItems))
    std::erase_if(collection, [](const SlotPtr& s) { return !s->itemData; });
  std::vector<ItemPtr> items;
  for (const SlotPtr& s : collection)
    if (s->itemData) items.push_back(s->itemData);
  return items;
}

// Slot order first, then the overflow in order of arrival.
template <class T>
std::vector<std::shared_ptr<T>> Inventory<T>::GetAllItems(bool includeOverflow) {
  auto items = GetAllItemsFromCollection(standardInventory);
  if (includeOverflow && overflowEnabled)
    for (ItemPtr& item : GetAllOverflowItems()) items.push_back(std::move(item));
  return items;
}

// Unlike GetAllItems, this looks into the overflow without asking whether it is enabled.
template <class T>
std::vector<std::shared_ptr<T>> Inventory<T>::FilterItems(const std::function<bool(const T&)>& filter,
                                                          bool includeOverflow) const {
  std::vector<ItemPtr> items;
  auto take = [&](const Slots& from) {
    for (const SlotPtr& s : from)
      if (s->itemData && filter(*s->itemData)) items.push_back(s->itemData);
  };
  take(standardInventory);
  if (includeOverflow) take(overflowItems);
  return items;
}

template <class T>
std::vector<std::shared_ptr<T>> Inventory<T>::FindItemsOfPrefab(const std::string& objPath) const {
  for (const SlotPtr& s : standardInventory)
    if (s->itemData && s->itemData->objPath == objPath) return {s->itemData};
  return {};
}

// Compares the slot's type, not the item's: a typed item that lies in a Generic slot is listed for
// Generic and not for its own type.
template <class T>
std::vector<std::shared_ptr<T>> Inventory<T>::FindItemsBySlotType(SlotType type) const {
  std::vector<ItemPtr> items;
  for (const SlotPtr& s : standardInventory)
    if (s->itemData && (type == SlotType::Generic || s->type == type)) items.push_back(s->itemData);
  return items;
}

template <class T>
std::shared_ptr<T> Inventory<T>::FindItem(const std::string& id) const {
  ItemPtr item = FindItemInCollection(id, standardInventory);
  return item || !overflowEnabled ? item : FindItemInCollection(id, overflowItems);
}

template <class T>
std::shared_ptr<T> Inventory<T>::FindItemInCollection(const std::string& id, const Slots& collection) const {
  SlotPtr slot = FindSlotInCollection(id, collection);
  return slot ? slot->itemData : nullptr;
}

// Compares pointers, not ids: another object with the same id isn't found. The check for null
// keeps a null item from matching an empty slot.
template <class T>
std::shared_ptr<ItemSlot<T>> Inventory<T>::FindSlotInCollection(const ItemPtr& item, const Slots& collection) const {
  for (const SlotPtr& s : collection)
    if (item && s->itemData == item) return s;
  return nullptr;
}

template <class T>
std::shared_ptr<ItemSlot<T>> Inventory<T>::FindSlotInCollection(const std::string& id, const Slots& collection) const {
  for (const SlotPtr& s : collection)
    if (s->itemData && s->itemData->id == id) return s;
  return nullptr;
}

// Generic slots are included for every type, as they accept it. A null collection means the
// standard slots.
template <class T>
std::vector<std::shared_ptr<ItemSlot<T>>> Inventory<T>::GetSlotsByType(SlotType type, bool onlyEmpty,
                                                                       const Slots* collection) const {
  Slots found;
  for (const SlotPtr& s : collection ? *collection : standardInventory)
    if (s->Accepts(type) && !(onlyEmpty && s->itemData)) found.push_back(s);
  return found;
}

template <class T>
void ItemSlot<T>::Describe(TypeBuilder<ItemSlot<T>>& type) {
  FIELDS(type, itemData);
}
template <class T>
void Inventory<T>::Describe(TypeBuilder<Inventory<T>>& type) {
  FIELDS(overflowEnabled, standardInventory, overflowItems, recoverItems, reservedSlots);
}

// The StaticType specializations have to stand before the explicit instantiations, which would
// otherwise use the general template. #Item becomes part of the name, as in
// "Inventory<ConsumableItemData>". The static bool makes both registrations run during static
// initialization.
#define INVENTORY_OF(Item)                                                                                   \
  template <>                                                                                                \
  const Type& ItemSlot<Item>::StaticType() {                                                                 \
    return type_detail::BuildRecord<ItemSlot<Item>>("ItemSlot<" #Item ">");                                  \
  }                                                                                                          \
  template <>                                                                                                \
  const Type& Inventory<Item>::StaticType() {                                                                \
    return type_detail::BuildRecord<Inventory<Item>>("Inventory<" #Item ">");                                \
  }                                                                                                          \
  template struct ItemSlot<Item>;                                                                            \
  template class Inventory<Item>;                                                                            \
  static const bool registered##Item = Type::Register("ItemSlot<" #Item ">", &ItemSlot<Item>::StaticType) && \
                                       Type::Register("Inventory<" #Item ">", &Inventory<Item>::StaticType);

// Another item type needs its own entry here, because the template bodies are visible in this
// source file alone.
INVENTORY_OF(EquipableItemData) INVENTORY_OF(ConsumableItemData)
