/*
 * Works out what a shelf shows, without keeping any state. Items come from the shown game, lose
 * those whose kind is no longer known, and are sorted for display. EmptyPlaces adds what follows
 * them: places that are free now and places that a higher level of the building opens.
 */
#include "windows/items/stores/StoreShelf.h"

#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "rules/items/QevEquipableItemManager.h"
#include "rules/items/consumables/QevConsumableItemManager.h"

// With a total capacity of 10 at the present level 2, 12 at level 3 and a maximum of 12,
// firstEmpty 9 gives 0, 3, 3. A firstEmpty at or above the maximum gives an empty list.
std::vector<int> StoreShelf::EmptyPlaces(const ItemStore& store, int firstEmpty) {
  std::vector<int> places;
  int level = store.GetLevel();
  for (int i = firstEmpty; i < store.GetMaxLevelCapacity(); ++i) {
    while (i >= store.GetLevelTotalCapacity(level)) ++level;
    places.push_back(level > store.GetLevel() ? level : 0);
  }
  return places;
}

StoreShelf::Equipment StoreShelf::GetEquipment(Tab tab) {
  auto& armory = CurrentGame::ShownGame()->armory;
  struct Known {
    std::shared_ptr<EquipableItemData> item;
    int quality;
  };
  std::vector<Known> known;
  // What has no kind any more stays in the saved game, unseen.
  for (auto& item : tab == SOLD ? armory.GetAllRecoverItems() : armory.GetAllItems(true))
    if (auto* kind = QevEquipableItemManager::Instance().GetItemPrefabObjectData(item->objPath))
      known.push_back({item, kind->equipmentInfo.GetWeaponQuality(item->GetForgeLevel(false))});
  std::stable_sort(known.begin(), known.end(), [](auto& a, auto& b) { return a.quality > b.quality; });
  Equipment items;
  for (auto& entry : known) items.push_back(entry.item);
  return items;
}

StoreShelf::Supplies StoreShelf::GetSupplies(Tab tab) {
  auto& supplies = CurrentGame::ShownGame()->inventoryConsumable;
  auto& kinds = QevConsumableItemManager::Instance();
  Supplies items = tab == SOLD ? supplies.GetAllRecoverItems() : supplies.GetAllItems(true);
  // This has to come before the sorting, since order uses the kind without testing for null.
  std::erase_if(items, [&](auto& item) { return !kinds.GetItemPrefabObjectData(item->objPath); });
  auto order = [&](const std::shared_ptr<ConsumableItemData>& item) {
    const ConsumableItemDefinition& kind = kinds.GetItemPrefabObjectData(item->objPath)->GetConsumableItemDefinition();
    auto* booster = dynamic_cast<const ConsumableBooster*>(&kind);
    // Tuples compare from left to right and false sorts before true, so boosters lead; a minus
    // sign turns a field to descending order. A booster of rarity 2 that lasts 60 becomes (false,
    // -2, -60, -value) and precedes one of the same rarity that lasts 30, which has -30.
    return std::tuple(!booster, -int(kind.rarity), booster ? -booster->duration : 0,
                      booster ? -kind.value : kind.value);
  };
  std::stable_sort(items.begin(), items.end(), [&](auto& a, auto& b) { return order(a) < order(b); });
  return items;
}
