#pragma once
#include "data/enums/BoosterType.h"
#include "engine/base/date.h"

// A booster that runs.
struct ActiveBoosterData {
  std::string id;  // the path of its asset
  BoosterType type = BoosterType::HEALING;
  DateTime endDate;  // server time
  DESCRIBED(ActiveBoosterData)
};
