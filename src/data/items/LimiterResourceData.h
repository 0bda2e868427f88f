#pragma once
#include "engine/base/date.h"

// How much of a limited resource came from loot since the start of its window.
struct LimiterResourceData {
  int quantity = 0;
  std::optional<DateTime> timeToInitLimier;
  DESCRIBED(LimiterResourceData)
};
