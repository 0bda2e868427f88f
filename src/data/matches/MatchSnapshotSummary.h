#pragma once
#include "engine/base/type.h"

// What a snapshot is, without what is in it.
struct MatchSnapshotSummary {
  std::string id;
  int totalPower = 0;
  int lootMetaLevel = 0;
  int fixedSeed = 0;
  int randomSeed = 0;
  int stageIndex = 0;
  std::string baseMatchName;
  std::string originalBaseMatchReference;
  DESCRIBED(MatchSnapshotSummary)
};
