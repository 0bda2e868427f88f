#pragma once
#include "rules/city/Building.h"

// How far the city's people travel. Rows count from 0, which is the first level.
class Caravan : public Building {
 public:
  DESCRIBED_CLASS(Caravan)
  int GetTravelDistance(int row) const;
  int GetTravelDistance() const { return GetTravelDistance(GetLevel() - 1); }
};
