#pragma once
#include "engine/standard.h"

// What stands on the cells of a grid, such as a building.
struct Footprint {
  virtual ~Footprint() = default;
  virtual glm::ivec2 Cells() const = 0;  // along x and z
};
