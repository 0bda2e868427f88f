#include "combat/stats/FighterStatModifierSO.h"

#include "engine/base/log.h"
#include "items/ForgeWeaponSO.h"

DESCRIBE(FighterStatModifierSO) {
  type.Base<DataAsset>();
  FIELDS(fighterStat);
}
DESCRIBE(SerializableFighterStatModifier) { FIELDS(statModifier, isAdditive, baseValue); }

float SerializableFighterStatModifier::GetValue(int forgeLevel) const {
  if (!IsDifferentFromDefault()) return baseValue;
  const ForgeWeaponSO* forge = ForgeWeaponSO::Load();
  if (!forge) {
    Log::Error("[ERROR] ForgeWeaponsData scriptable object not found in Resources folder");
    return 0;
  }
  float m = forge->GetStatsMultiplier(forgeLevel);
  StatType stat = GetStatType();
  if (stat == StatType::CRITICAL_CHANCES || stat == StatType::CRITICAL_DAMAGE_MULTIPLIER)
    return m * (baseValue - 1) * FighterStatModifierSO::CRITICAL_FORGE_MODIFIER + 1;
  if (!isAdditive) return m * baseValue;
  // Small additions would not grow by a share of themselves.
  return baseValue < 1 / (forge->GetStatsMultiplier(1) - 1) ? baseValue + forgeLevel : m * baseValue;
}
