#pragma once
#include "rules/fight/stats/FighterStats.h"

// The stats that gladiators of a class, or one hero, start from. Whoever uses them takes a clone.
class FighterStatsTemplate : public DataAsset {
 public:
  FighterStats fighterStats;
  DESCRIBED_CLASS(FighterStatsTemplate)
};
