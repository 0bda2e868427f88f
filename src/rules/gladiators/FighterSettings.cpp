/*
 * Gives the rest of the rules one shared set of gladiator settings, read from an asset or, where
 * that is missing, built from the defaults in the class.
 */
#include "rules/gladiators/FighterSettings.h"

#include "engine/base/log.h"

DESCRIBE(FighterStatus) { FIELDS(key, taskType, icon); }
DESCRIBE(FighterSettings) {
  type.Base<DataAsset>();
  FIELDS(autoLevelUp, clampExp, maxTraining, unlockIcons, fightersStatus, armourLooks, armourPieces, allFightersSprite,
         fighterCostsByRarity, modifiersByRarity, powerMetalevelBase, powerMetalevelForEnemyOneHand,
         powerMetalevelForEnemyDual, powerMetalevelForEnemySpear, powerMetalevelForEnemyTwoHands, statsForAI,
         m_eloStatWeights, skillsToChoose, firstTwoSkills, secondTwoSkills, weaponsLootTable, helmetsLootTable,
         utils1LootTable, utils2LootTable);
}

const FighterSettings& FighterSettings::Get() {
  static const FighterSettings defaults;
  // Asked for again on each call; without the asset the caller still gets a usable object, with
  // maxTraining at 10 for instance.
  const FighterSettings* settings = Assets::Load<FighterSettings>("Fighters/Settings");
  return settings ? *settings : defaults;
}

// The first match wins. The result points into the caller's list, so it must not outlive it, and
// it is null for a task without an entry.
const FighterStatus* FighterStatus::GetStatusClass(const std::vector<FighterStatus>& all, TaskTypes type) {
  for (const FighterStatus& status : all)
    if (status.taskType == type) return &status;
  Log::Error("[ERROR] No status class found for: {0}", EnumName(type));
  return nullptr;
}
