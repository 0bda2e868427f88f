#pragma once
#include "rules/city/Building.h"

// Beds for the school. Rows count from 0, which is the first level.
class GladiatorResidence : public Building {
 public:
  DESCRIBED_CLASS(GladiatorResidence)
  int GetMaxGladiatorsAllowed(int row) const;
  int GetMaxGladiatorsAllowed() const { return GetMaxGladiatorsAllowed(GetLevel() - 1); }
};
