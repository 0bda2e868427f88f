/*
 * Looks up a chance multiplier by level and scales it by the multiplier of the value that refers
 * to the asset.
 */
#include "rules/fight/stats/DamageReductionModifierSO.h"

#include "engine/base/log.h"
#include "rules/items/effects/DamageCondition.h"

DESCRIBE(DamageReductionModifierSO::Level) { FIELDS(chanceMultiplier); }
DESCRIBE(DamageReductionModifierSO) {
  type.Base<DataAsset>();
  FIELDS(damageCondition, levels);
}
DESCRIBE(DamageReductionModifierSO::DamageReductionModifierSV) {
  FIELDS(damageReductionModifier, baseChanceMultiplier);
}

const DamageReductionModifierSO::Level* DamageReductionModifierSO::GetLevel(int level) const {
  // Levels are plain indices from 0, so three rows serve levels 0 to 2.
  if (level >= 0 && level < int(levels.size())) return &levels[level];
  Log::Error("[ERROR] Level: {0} out of range", level);
  return nullptr;
}

float DamageReductionModifierSO::GetChanceMultiplier(int level) const {
  const Level* row = GetLevel(level);
  return row ? row->chanceMultiplier : 0;
}

// Follows two references unchecked, so both the modifier and its condition must be set.
DamageTypes DamageReductionModifierSO::DamageReductionModifierSV::GetDamageType() const {
  return damageReductionModifier->damageCondition->damageType;
}

float DamageReductionModifierSO::DamageReductionModifierSV::GetChanceMultiplier(int level) const {
  // A row of 0.8 with a base of 0.5 gives 0.4.
  return damageReductionModifier->GetChanceMultiplier(level) * baseChanceMultiplier;
}
