#pragma once
#include "data/gladiators/FighterData.h"

class EquipableItemPrefab;

// What a gladiator may wear.
class FighterItems {
 public:
  static bool CanEquip(const FighterData& fighter, const EquipableItemPrefab* item);  // false for none
};
