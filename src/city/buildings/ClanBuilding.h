#pragma once
#include "city/Building.h"

// The clan's hall. Rows count from 0, which is the first level.
class ClanBuilding : public Building {
 public:
  DESCRIBED_CLASS(ClanBuilding)
  int GetMaxCapacity(int row) const;
  int GetMaxCapacity() const { return GetMaxCapacity(GetLevel() - 1); }
};
