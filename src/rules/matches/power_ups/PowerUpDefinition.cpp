/*
 * Finds the number behind a power-up and the text that shows it. The description asks
 * GetFormattedValue, which asks GetValue, and the kind decides both where the number comes from
 * and how it is written.
 */
#include "rules/matches/power_ups/PowerUpDefinition.h"

#include "core/texts/VeltrinLocalization.h"
#include "engine/base/figures.h"
#include "engine/base/log.h"
#include "rules/fight/skills/SkillScriptableObject.h"

DESCRIBE(PowerUpDefinition) {
  type.Base<DataAsset>();
  FIELDS(titleKey, descriptionKey, powerUpType, sprite, statIcon, backgroundColor, value, passiveSkillForStatsPowerUps,
         powerUpSound);
}

float PowerUpDefinition::GetValue() const {
  if (powerUpType == PowerUpTypes::Health || powerUpType == PowerUpTypes::SkillPoints) return value;
  const auto* level = passiveSkillForStatsPowerUps ? (*passiveSkillForStatsPowerUps)[0] : nullptr;
  // Only the first modifier of the skill's first level counts. Without one the value is 1, a
  // multiplier that changes nothing.
  return level && !level->statsModifiers.empty() ? level->statsModifiers.front().baseValue : 1;
}

std::string PowerUpDefinition::GetFormattedValue() const {
  switch (powerUpType) {
    case PowerUpTypes::SkillPoints:
      return "+" + Decimal(GetValue(), 2);
    case PowerUpTypes::Health:
      return Percent(GetValue());
    case PowerUpTypes::StatMovementPoints:
      return "+" + Decimal(GetValue(), 0);
    default:
      // These values are multipliers, shown as the gain alone: 1.2 is written as the percentage
      // for 0.2.
      return "+" + Percent(GetValue() - 1);
  }
}

std::string PowerUpDefinition::GetLocalizedDescription() const {
  return VeltrinLocalization::Get(descriptionKey, {GetFormattedValue()});
}
