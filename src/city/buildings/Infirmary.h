#pragma once
#include "city/Building.h"

// Where gladiators heal. Rows count from 0, which is the first level.
class Infirmary : public Building {
 public:
  DESCRIBED_CLASS(Infirmary)
  int GetMaxGladiatorsHealing(int row) const;  // at once
  int GetMaxGladiatorsHealing() const { return GetMaxGladiatorsHealing(GetLevel() - 1); }
  float GetTimeFactor(int row) const;  // of the time that a wound takes
  float GetTimeFactor() const { return GetTimeFactor(GetLevel() - 1); }
};
