/*
 * Declares the overrides through which migration code gets fighter, city and league figures from
 * the game's current rules; the object has no state of its own.
 */
#pragma once
#include "data/migrations/MigrationRules.h"

// Answers from the game's own rules.
class GameMigrationRules : public MigrationRules {
 public:
  std::vector<Unlock> GetUnlocks(const FighterData& fighter, int metaLevel) override;
  std::vector<std::string> GetRandomSkills(bool passive, FighterData& fighter, int count) override;
  void GenerateFighterFixedSkills(FighterData& fighter) override;
  int MaxTraining() override;
  void ResetTrainingLost(FighterData& fighter) override;
  float GetExpProgressInOldData(const FighterData& fighter) override;
  float GetExpOfLevelStart(const FighterData& fighter, int metaLevel) override;

  int GetCityLevel(int xp) override;
  std::optional<std::vector<int>> GetXpGains(const BuildingData& building) override;
  // True only when orbs were handed to the OrbManager, so after false the caller still has the
  // cost to deal with.
  bool GiveBackOrbCost(const BuildingData& statue) override;

  std::vector<Division> OldLeague() override { return NewLeague(); }  // its limits have stayed
  std::vector<Division> NewLeague() override;
};
