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
  DESCRIBED_CLASS(SeasonCombatCollection)
};
