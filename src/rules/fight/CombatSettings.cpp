/*
 * Serves the fight's settings from their asset, or the values written in the class when loading
 * yields none.
 */
#include "rules/fight/CombatSettings.h"

DESCRIBE(CombatSettings) {
  type.Base<DataAsset>();
  FIELDS(damageArmorRelation, saveRollChancesByPowerDifference, damagePercentBecauseHitOnWall,
         memorableDeathDebugProbability);
}

const CombatSettings& CombatSettings::Get() {
  static const CombatSettings defaults;
  const CombatSettings* settings = Assets::Load<CombatSettings>("CombatSettings");
  return settings ? *settings : defaults;
}
