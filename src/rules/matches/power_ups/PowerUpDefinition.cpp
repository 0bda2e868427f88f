#include "rules/matches/power_ups/PowerUpDefinition.h"

#include "core/texts/VeltrinLocalization.h"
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
  return level && !level->statsModifiers.empty() ? level->statsModifiers.front().baseValue : 1;
}

std::string PowerUpDefinition::GetFormattedValue() const {
  auto whole = [](float number) { return std::to_string(int(std::nearbyint(number))); };
  switch (powerUpType) {
    case PowerUpTypes::SkillPoints:
      return "+" + Log::ToText(GetValue());
    case PowerUpTypes::Health:
      return whole(GetValue() * 100) + "%";
    case PowerUpTypes::StatMovementPoints:
      return "+" + whole(GetValue());
    default:
      return "+" + whole((GetValue() - 1) * 100) + "%";
  }
}

std::string PowerUpDefinition::GetLocalizedDescription() const {
  return VeltrinLocalization::Get(descriptionKey, {GetFormattedValue()});
}
