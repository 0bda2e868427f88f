#pragma once
#include "engine/standard.h"

class ActiveSkillSO;

// How the player has played one match.
struct CombatStats {
  bool autoModeUsed = false;
  bool speedModeUsed = false;
  int skillUsesCounter = 0;
  std::map<const ActiveSkillSO*, int> activeSkillsUses;
  void IncreaseSkillUses(const ActiveSkillSO& skill) {
    ++activeSkillsUses[&skill];
    ++skillUsesCounter;
  }
};
