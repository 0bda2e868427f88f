/*
 * Three consumables for a single gladiator share one pattern: each holds its own definition,
 * CanBeUsed names the reason for a refusal, and UseConsumable applies the effect.
 */
#pragma once
#include "rules/items/consumables/ConsumableItemPrefab.h"

// The consumables that work on one gladiator.

class ConsumableHealingPrefab : public ConsumableItemPrefab {
 public:
  static constexpr const char* ERROR_MAX_HEALTH = "MAX_HEALTH_ERROR";
  // Given only below full health, as the health check comes first.
  static constexpr const char* ERROR_HEALING = "ERROR_GLADIATOR_HEALING";
  ConsumableHealing consumableDef;
  // Hands out the definition as its base type, for code that knows only ConsumableItemPrefab.
  const ConsumableItemDefinition& GetConsumableItemDefinition() const override { return consumableDef; }
  std::string CanBeUsed(FighterData& fighter) const override;
  void UseConsumable(FighterData* fighter) const override;
  DESCRIBED_CLASS(ConsumableHealingPrefab)
};

class ConsumableTrainingPrefab : public ConsumableItemPrefab {
 public:
  static constexpr const char* ERROR_MAX_TRAINING = "GLADIATOR_MAX_TRAINED";
  ConsumableTraining consumableDef;
  const ConsumableItemDefinition& GetConsumableItemDefinition() const override { return consumableDef; }
  std::string CanBeUsed(FighterData& fighter) const override;
  void UseConsumable(FighterData* fighter) const override;
  DESCRIBED_CLASS(ConsumableTrainingPrefab)
};

class ConsumableXPPrefab : public ConsumableItemPrefab {
 public:
  // Covers both the highest level and the one below it with no experience missing.
  static constexpr const char* ERROR_XP = "ERROR_XP";
  ConsumableXP consumableDef;
  const ConsumableItemDefinition& GetConsumableItemDefinition() const override { return consumableDef; }
  std::string CanBeUsed(FighterData& fighter) const override;
  void UseConsumable(FighterData* fighter) const override;
  DESCRIBED_CLASS(ConsumableXPPrefab)
};
