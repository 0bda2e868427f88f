#pragma once
#include "data/gladiators/FighterData.h"

// Gladiators as their owner would have trained, taught and dressed them.
class GrownGladiators {
 public:
  using Fighter = std::shared_ptr<FighterData>;
  // As many as live in one school; the three best are that strong together, or as near as the game allows.
  static std::vector<Fighter> Make(int count, int hqLevel, int power, uint32_t seed);
  // Level 0 to 49 and what it wears, up to 1 for the best there is.
  static Fighter MakeOne(int hqLevel, int metaLevel, float wealth, uint32_t seed);
};
