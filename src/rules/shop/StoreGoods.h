#pragma once
#include "core/trade/Offer.h"

class ConsumableItemPrefab;

// What the store sells for hard coins beside packs and tints: boosters, supplies, and stones for the forge.
struct StoreGoods {
  std::string item;  // a consumable, by its name; none: forge stones
  int quantity = 1, hardCoins = 0;

  static const std::vector<StoreGoods>& All();
  const ConsumableItemPrefab* Consumable() const;
  std::string GetName() const;
  Offer GetOffer() const;
  bool Buy() const;
  DESCRIBED(StoreGoods)
};
