#pragma once
#include "data/enums/BoosterType.h"
#include "data/enums/ConsumableType.h"
#include "data/enums/Rarity.h"
#include "engine/base/colour.h"
#include "rules/items/GenericItemDefinition.h"

// A kind of potion, manual, story or feast.
struct ConsumableItemDefinition : GenericItemDefinition {
  ConsumableType type = ConsumableType::HEALING;
  float value = 0;                   // what one does: see the kinds
  std::optional<Colour> valueColor;  // instead of the text's own
  Rarity rarity = Rarity::R1;
  int lootMetalevel = 0;
  int sellPrice = 0;  // in hard coins, and to have it back

  virtual ~ConsumableItemDefinition() = default;
  bool IsBooster() const { return type == ConsumableType::BOOSTER; }
  virtual std::string GetFormattedValue() const { return ""; }
  virtual std::string GetLocalizedDescription() const;
  std::string GetLocalizedName() const;
  DESCRIBED(ConsumableItemDefinition)
};

// Restores that share of full health.
struct ConsumableHealing : ConsumableItemDefinition {
  ConsumableHealing() { type = ConsumableType::HEALING; }
  std::string GetFormattedValue() const override;
  DESCRIBED(ConsumableHealing)
};

// A point of training.
struct ConsumableTraining : ConsumableItemDefinition {
  ConsumableTraining() { type = ConsumableType::TRAINING; }
  std::string GetFormattedValue() const override;
  DESCRIBED(ConsumableTraining)
};

// So much experience.
struct ConsumableXP : ConsumableItemDefinition {
  ConsumableXP() { type = ConsumableType::XP; }
  std::string GetFormattedValue() const override;
  DESCRIBED(ConsumableXP)
};

// Works for everybody in the city, for some hours. Healing adds a share of health after a match, experience is a
// factor, and training is not lost.
struct ConsumableBooster : ConsumableItemDefinition {
  float duration = 0;  // in hours
  BoosterType boosterType = BoosterType::HEALING;

  ConsumableBooster() { type = ConsumableType::BOOSTER; }
  std::string GetFormattedValue() const override;
  std::string GetFormmatedDuration() const;
  std::string GetLocalizedDescription() const override;
  DESCRIBED(ConsumableBooster)
};
