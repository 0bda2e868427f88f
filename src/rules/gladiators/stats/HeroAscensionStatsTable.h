#pragma once
#include "data/enums/StatType.h"

// What each ascension gives a hero, from "Balance/HeroAscension".
class HeroAscensionStatsTable {
 public:
  struct HeroStatAscension {
    StatType m_statType = StatType::ATTACK;
    float m_value = 0;
  };
  using HeroLevelAscension = std::vector<HeroStatAscension>;
  static const HeroLevelAscension& GetHeroStatAscensionAtLevel(int level);  // the highest beyond the end
};
