#pragma once
#include "rules/city/Building.h"

// Shortens the work on all buildings. Rows count from 0, which is the first level.
class CityResidence : public Building {
 public:
  DESCRIBED_CLASS(CityResidence)
  float GetBuildTimeMod(int row) const;  // the share that is saved
  float GetBuildTimeMod() const { return GetBuildTimeMod(GetLevel() - 1); }
};
