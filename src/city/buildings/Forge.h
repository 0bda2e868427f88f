#pragma once
#include "city/Building.h"

// Where weapons become better. Rows count from 0, which is the first level.
class Forge : public Building {
 public:
  DESCRIBED_CLASS(Forge)
  int GetMaxWeaponLevel(int row) const;
  int GetMaxWeaponLevel() const { return GetMaxWeaponLevel(GetLevel() - 1); }
};
