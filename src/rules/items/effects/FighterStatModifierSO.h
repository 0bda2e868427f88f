#pragma once
#include "rules/items/effects/FighterStatSO.h"

// Which stat a modifier changes.
class FighterStatModifierSO : public DataAsset {
 public:
  AssetRef<FighterStatSO> fighterStat;
  static constexpr float CRITICAL_FORGE_MODIFIER = 1.2f;
  DESCRIBED_CLASS(FighterStatModifierSO)
};

// A change of one stat by an item, a skill, a rarity or a preset.
struct SerializableFighterStatModifier {
  AssetRef<FighterStatModifierSO> statModifier;
  bool isAdditive = true;
  float baseValue = 0;

  StatType GetStatType() const { return statModifier->fighterStat->statType; }
  float GetValue(int forgeLevel) const;  // a forged item's modifiers grow with its level
  bool IsDifferentFromDefault() const { return isAdditive ? baseValue > 0 : baseValue != 1; }
  // As records keep them: "HealthModifier x0.9".
  static std::vector<std::string> ToTexts(const std::vector<SerializableFighterStatModifier>& modifiers);
  static std::vector<SerializableFighterStatModifier> FromTexts(const std::vector<std::string>& texts);
  void SetValueWithMultiplier(float factor) { baseValue = float(int(baseValue * factor)); }
  DESCRIBED(SerializableFighterStatModifier)
};

namespace type_detail {
// "DamageModifier x1.3", "AttackPointsModifier +1".
template <>
struct TextForm<SerializableFighterStatModifier> {
  static bool From(SerializableFighterStatModifier& modifier, std::string_view text);
};
}  // namespace type_detail
