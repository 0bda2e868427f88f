/*
 * Describes the fields of the consumable kinds and builds the texts shown for them. The shared
 * description calls the virtual GetFormattedValue, so each kind decides only how its number looks.
 * Boosters replace the description as well, because their text also takes a duration.
 */
#include "rules/items/consumables/ConsumableItemDefinition.h"

#include "core/texts/VeltrinLocalization.h"
#include "engine/base/figures.h"
#include "engine/base/numbers.h"
#include "engine/base/plain_text.h"

namespace {
// Takes a share, not a percentage: 0.25 becomes "25%".
std::string WholePercent(float share) { return std::to_string(RoundToEven(share * 100)) + "%"; }
}  // namespace

DESCRIBE(ConsumableItemDefinition) {
  type.Base<GenericItemDefinition>();
  FIELDS(type, value, valueColor, rarity, lootMetalevel, sellPrice);
}
DESCRIBE(ConsumableHealing) { type.Base<ConsumableItemDefinition>(); }
DESCRIBE(ConsumableTraining) { type.Base<ConsumableItemDefinition>(); }
DESCRIBE(ConsumableXP) { type.Base<ConsumableItemDefinition>(); }
DESCRIBE(ConsumableBooster) {
  type.Base<ConsumableItemDefinition>();
  FIELDS(duration, boosterType);
}

std::string ConsumableItemDefinition::GetLocalizedName() const { return VeltrinLocalization::Get(itemKey); }
std::string ConsumableItemDefinition::GetLocalizedDescription() const {
  return VeltrinLocalization::Get(itemDescriptionKey, {GetFormattedValue()});
}

std::string ConsumableHealing::GetFormattedValue() const { return WholePercent(value); }
std::string ConsumableTraining::GetFormattedValue() const { return "+" + Decimal(value, 1); }
std::string ConsumableXP::GetFormattedValue() const { return Decimal(value, 1); }

std::string ConsumableBooster::GetFormattedValue() const {
  switch (boosterType) {
    case BoosterType::HEALING:
      return WholePercent(value);
    case BoosterType::XP:
      // The value is a factor, of which only the gain is shown: 1.5 gives (1.5 - 1) * 100, so 50
      // percent.
      return Decimal((value - 1) * 100, 1) + "%";
    default:
      return "";
  }
}
std::string ConsumableBooster::GetFormmatedDuration() const { return Decimal(duration, 1); }
std::string ConsumableBooster::GetLocalizedDescription() const {
  std::vector<std::string> values = {GetFormattedValue(), GetFormmatedDuration()};
  // A training booster has no value to show. Its empty text is dropped so that the duration
  // becomes the first value handed to the localized text, where other boosters have it second.
  if (boosterType == BoosterType::TRAINING) values.erase(values.begin());
  return VeltrinLocalization::Get(itemDescriptionKey, values);
}
