#pragma once
#include "engine/base/date.h"

// What goes with a power, between the rows of assets/backend/RivalLevels.csv. All levels count from 0 but the
// headquarters'.
struct RivalGrowth {
  double Power = 0;
  double Fame = 0;
  double CityLevel = 0;
  double HqLevel = 0;
  double Division = 0;
  double metaLevel = 0;  // of the gladiators
  double Team = 0;       // power of his best three, which ends before the ladder does
  static RivalGrowth OfPower(double power);
  static RivalGrowth OfCityLevel(double level);
  // What whoever visits him finds.
  static int TeamOfPower(double power);
  DESCRIBED(RivalGrowth)
};
