#pragma once
#include "rules/matches/definitions/CombatModeSO.h"

// Fights from which an event draws its day's.
class SeasonCombatCollection : public DataAsset {
 public:
  struct CombatAndWeight {
    AssetRef<CombatModeSO> combatMode;
    float weight = 1;
    DESCRIBED(CombatAndWeight)
  };
  std::vector<CombatAndWeight> availableCombats;
  float powerOfTheBest = 1;  // of enemies, as a share of what a hard one has against the school's strongest three
  float aiSkillsDifficulty = 1;
  DESCRIBED_CLASS(SeasonCombatCollection)
};
