#pragma once
#include "rules/city/Building.h"

// Raises what the player can hold of the four resources. Rows count from 0, which is the first level.
class Warehouse : public Building {
 public:
  DESCRIBED_CLASS(Warehouse)
  Costs GetCapacities(int row) const;
  int GetCapacity(ResourceTypes resource, int row) const;
  int GetCapacity(ResourceTypes resource) const;  // now
};
