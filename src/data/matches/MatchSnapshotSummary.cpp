/*
 * Describes the short form of a snapshot, without sides, rewards or costs.
 */
#include "data/matches/MatchSnapshotSummary.h"

DESCRIBE(MatchSnapshotSummary) {
  FIELDS(id, totalPower, lootMetaLevel, fixedSeed, randomSeed, stageIndex, baseMatchName, originalBaseMatchReference);
}
