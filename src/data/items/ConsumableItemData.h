#pragma once
#include "data/items/GenericItemData.h"

// An owned consumable. Five potions are five of these.
struct ConsumableItemData : GenericItemData {
  using GenericItemData::GenericItemData;
  DESCRIBED(ConsumableItemData)
};
