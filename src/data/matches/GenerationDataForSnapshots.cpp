/*
 * Describes the generation bounds under a nested type name,
 * MatchsFactory.GenerationDataForSnapshots, unlike the struct's own.
 */
#include "data/matches/GenerationDataForSnapshots.h"

DESCRIBE(GenerationDataForSnapshots) {
  type.Name("MatchsFactory.GenerationDataForSnapshots");
  FIELDS(minPower, maxPower, minLootMetaLevel, maxLootMetaLevel, fixedSeed, hqLevel);
}
