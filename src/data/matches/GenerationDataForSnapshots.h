#pragma once
#include "engine/base/type.h"

// The bounds within which every stage of an event is generated, kept from its first stage on. A pair of 0 and 0 is
// worked out from the player's gladiators.
struct GenerationDataForSnapshots {
  int minPower = 0;
  int maxPower = 0;
  int minLootMetaLevel = 0;
  int maxLootMetaLevel = 0;
  int fixedSeed = 0;
  int hqLevel = 0;
  DESCRIBED(GenerationDataForSnapshots)
};
