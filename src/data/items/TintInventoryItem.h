#pragma once
#include "data/enums/TintType.h"

// The bottles of one tint that the player owns.
struct TintInventoryItem {
  std::string key;
  int uses = 0;
  TintType tintType = TintType::Basic;
  DESCRIBED(TintInventoryItem)
};
