#pragma once
#include "data/enums/UnlockTypes.h"
#include "engine/base/type.h"

// What gladiators gain at which level, from "Balance/FighterLevelUnlocks".
class FighterUnlockTables {
 public:
  struct UnlockEntry {
    UnlockTypes unlockType = UnlockTypes::UtilSlot;
    int value = 0;  // the unlock's level; for skills, the skill's
    DESCRIBED(UnlockEntry)
  };
  struct UnlockInfo {
    int metaLevel = 0;
    std::vector<UnlockEntry> unlockEntries;
  };
  using UnlocksTable = std::vector<UnlockInfo>;

  // Those of everybody and then those of the rank at which the gladiator was recruited.
  static std::vector<UnlockEntry> GetUnlocks(int initialRank, int metaLevel, bool isHero);
  static const UnlocksTable* GetUnlocksTable(int initialRank, bool isHero);
  // The level at which a gladiator gains this; -1 when it never does.
  static int GetUnlockLevel(int initialRank, UnlockTypes type, int value);
  static bool IsSkill(UnlockTypes type) {
    return type >= UnlockTypes::ActiveSkill1 && type <= UnlockTypes::PassiveSkill3;
  }
};
