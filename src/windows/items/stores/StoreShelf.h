#pragma once
#include "data/items/ConsumableItemData.h"
#include "data/items/EquipableItemData.h"
#include "rules/city/buildings/ItemStores.h"

// What a building for items shows on one of its tabs: the items, the best first, then empty places.
struct StoreShelf {
  enum Tab { OWNED, SOLD };
  static constexpr int PLACES_BESIDE_SOLD = 4;
  using Equipment = std::vector<std::shared_ptr<EquipableItemData>>;
  using Supplies = std::vector<std::shared_ptr<ConsumableItemData>>;

  // For each place after the items 0, or the level of the building that opens it.
  static std::vector<int> EmptyPlaces(const ItemStore& store, int firstEmpty);
  static Equipment GetEquipment(Tab tab);
  // Boosters first: the rarer, then the longer, then the stronger. Of the others the weaker before the stronger.
  static Supplies GetSupplies(Tab tab);
};
