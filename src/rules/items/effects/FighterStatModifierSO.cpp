/*
 * Converts stat modifiers to and from the short texts that records keep, and works out how strong
 * a modifier is at a forge level. In a text the first word names the modifier asset and the second
 * gives the amount, where a leading x marks a factor and a sign marks an addition.
 */
#include "rules/items/effects/FighterStatModifierSO.h"

#include "engine/base/log.h"
#include "engine/base/plain_text.h"
#include "rules/items/ForgeWeaponSO.h"

DESCRIBE(FighterStatModifierSO) {
  type.Base<DataAsset>();
  FIELDS(fighterStat);
}
DESCRIBE(SerializableFighterStatModifier) { FIELDS(statModifier, isAdditive, baseValue); }

bool type_detail::TextForm<SerializableFighterStatModifier>::From(SerializableFighterStatModifier& modifier,
                                                                  std::string_view text) {
  std::vector<std::string_view> words = SplitWords(text);
  if (words.size() != 2 || (words[1][0] != 'x' && words[1][0] != '+' && words[1][0] != '-')) return false;
  modifier.statModifier = "Stat Modifiers/" + std::string(words[0]);
  modifier.isAdditive = words[1][0] != 'x';
  // The bool serves as an offset of 1 or 0: "x0.9" loses its x and reads as 0.9, while "+1" keeps
  // its sign for ReadNumber. On failure the modifier may already be partly filled.
  return ReadNumber(words[1].substr(!modifier.isAdditive), modifier.baseValue);
}

std::vector<std::string> SerializableFighterStatModifier::ToTexts(
    const std::vector<SerializableFighterStatModifier>& modifiers) {
  std::vector<std::string> texts;
  for (const SerializableFighterStatModifier& m : modifiers) {
    // A negative addition gets only a space, because the number brings its own minus.
    const char* sign = !m.isAdditive ? " x" : m.baseValue < 0 ? " " : " +";
    texts.push_back(m.statModifier->name + sign + WriteNumber(m.baseValue));
  }
  return texts;
}

std::vector<SerializableFighterStatModifier> SerializableFighterStatModifier::FromTexts(
    const std::vector<std::string>& texts) {
  std::vector<SerializableFighterStatModifier> modifiers;
  for (const std::string& text : texts) {
    SerializableFighterStatModifier modifier;
    // A text can be well formed and still name no known asset, hence the second test. Such entries
    // are logged and dropped, so the result may be shorter than the input.
    if (type_detail::TextForm<SerializableFighterStatModifier>::From(modifier, text) && modifier.statModifier)
      modifiers.push_back(std::move(modifier));
    else
      Log::Error("[ERROR] A gladiator has a modifier that nobody knows: {0}", text);
  }
  return modifiers;
}

float SerializableFighterStatModifier::GetValue(int forgeLevel) const {
  // Factors of 1 and additions of 0 or less come back unchanged at each level.
  if (!IsDifferentFromDefault()) return baseValue;
  const ForgeWeaponSO* forge = ForgeWeaponSO::Load();
  if (!forge) {
    Log::Error("[ERROR] ForgeWeaponsData scriptable object not found in Resources folder");
    return 0;
  }
  float m = forge->GetStatsMultiplier(forgeLevel);
  StatType stat = GetStatType();
  // Only the part above 1 grows, and the 1 is put back afterwards: a base of 1.5 with a multiplier
  // of 1.2 gives 1.2 * 0.5 * 1.2 + 1 = 1.72.
  if (stat == StatType::CRITICAL_CHANCES || stat == StatType::CRITICAL_DAMAGE_MULTIPLIER)
    return m * (baseValue - 1) * FighterStatModifierSO::CRITICAL_FORGE_MODIFIER + 1;
  if (!isAdditive) return m * baseValue;
  // Small additions would not grow by a share of themselves.
  return baseValue < 1 / (forge->GetStatsMultiplier(1) - 1) ? baseValue + forgeLevel : m * baseValue;
}
