#pragma once
#include "rules/gladiators/stats/FighterStatsSetUp.h"

// The stats of a gladiator outside a fight, computed anew for whoever asks.
class GladiatorStats {
 public:
  using Stats = std::shared_ptr<FighterStats>;
  // Those that its class or, for a hero, it alone starts from; none for one that nobody knows.
  static Stats Original(const FighterData& fighter);
  // With what it wears and has learnt, and what its city adds.
  static Stats Of(const FighterData& fighter) {
    return At(fighter, fighter.lvlData.metaLvl, fighter.heroAscensionLevel);
  }
  static Stats At(const FighterData& fighter, int metaLevel, int ascensionLevel);
};
