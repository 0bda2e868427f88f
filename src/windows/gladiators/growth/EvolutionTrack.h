#pragma once
#include "data/gladiators/FighterData.h"
#include "rules/gladiators/levels/FighterUnlockTables.h"

// All that a gladiator gains on its way up, in order; each new rank comes first at its level.
struct EvolutionTrack {
  struct Item {
    int metaLevel = 0;
    FighterUnlockTables::UnlockEntry entry;
    bool isReached = false;
    bool isCurrent = false;  // the gladiator stands between it and the next
    float progress = 0;      // from it to the next
  };
  struct ArmourStage {
    int metaLevel = 0, armour = 0;
  };
  std::vector<Item> items;
  std::vector<ArmourStage> stages;  // the first is how it began

  static EvolutionTrack Of(const FighterData& fighter);
};
