#pragma once
#include "rules/city/Building.h"

// The dyer's, where gladiators get other looks.
class CustomizationBuilding : public Building {
 public:
  DESCRIBED_CLASS(CustomizationBuilding)
};
