/*
 * Reads stat modifiers from short texts and works out what they are worth at a forge level. The
 * text form fills the fields, and GetValue later scales baseValue by the multiplier that
 * ForgeWeaponSO gives.
 */
#include "combat/stats/FighterStatModifierSO.h"

#include "engine/base/log.h"
#include "engine/base/plain_text.h"
#include "items/ForgeWeaponSO.h"

DESCRIBE(FighterStatModifierSO) {
  type.Base<DataAsset>();
  FIELDS(fighterStat);
}
DESCRIBE(SerializableFighterStatModifier) { FIELDS(statModifier, isAdditive, baseValue); }

bool type_detail::TextForm<SerializableFighterStatModifier>::From(SerializableFighterStatModifier& modifier,
                                                                  std::string_view text) {
  std::vector<std::string_view> words = SplitWords(text);
  // The first character of the second word decides the kind: "Health x1.5" is a factor of 1.5,
  // while in "Health -5" the sign stays in the text that ReadNumber gets.
  if (words.size() != 2 || (words[1][0] != 'x' && words[1][0] != '+' && words[1][0] != '-')) return false;
  modifier.statModifier = "Stat Modifiers/" + std::string(words[0]);
  modifier.isAdditive = words[1][0] != 'x';
  return ReadNumber(words[1].substr(!modifier.isAdditive), modifier.baseValue);
}

float SerializableFighterStatModifier::GetValue(int forgeLevel) const {
  if (!IsDifferentFromDefault()) return baseValue;
  const ForgeWeaponSO* forge = ForgeWeaponSO::Load();
  if (!forge) {
    Log::Error("[ERROR] ForgeWeaponsData scriptable object not found in Resources folder");
    return 0;
  }
  float m = forge->GetStatsMultiplier(forgeLevel);
  StatType stat = GetStatType();
  // Criticals scale only their part above 1: a base value of 1.5 with m = 2 gives 1 +
  // CRITICAL_FORGE_MODIFIER.
  if (stat == StatType::CRITICAL_CHANCES || stat == StatType::CRITICAL_DAMAGE_MULTIPLIER)
    return m * (baseValue - 1) * FighterStatModifierSO::CRITICAL_FORGE_MODIFIER + 1;
  // Additions have a limit where the first level would add less than 1. With a first multiplier of
  // 1.1 it is 10, so 5 at level 3 becomes 8, while 20 is multiplied by m.
  if (!isAdditive) return m * baseValue;
  // Small additions would not grow by a share of themselves.
  return baseValue < 1 / (forge->GetStatsMultiplier(1) - 1) ? baseValue + forgeLevel : m * baseValue;
}
