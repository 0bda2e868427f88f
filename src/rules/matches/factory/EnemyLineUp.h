#pragma once
#include "data/matches/GenerationDataForSnapshots.h"
#include "data/matches/MatchSnapshot.h"
#include "rules/gladiators/enemies/FighterBots.h"

class CombatLevelPreset;
class DefaultCombatMode;
class RandomCombatMode;
class RoundsCombatMode;
class ScenarioTrapPreset;

// Puts the enemies of a match into its snapshot, as its combat mode says. All draws come from the general source, which
// the caller has seeded.
class EnemyLineUp {
 public:
  using Positions = std::vector<vec3>;
  struct RandomGeneratedFighterInfo {
    std::shared_ptr<::FighterData> FighterData;
    vec3 position{0};
    quat rotation{1, 0, 0, 0};
    float scale = 1;
  };

  static void DefaultCombatGeneration(MatchSnapshot& match, const DefaultCombatMode& mode);
  // As many rounds as the headquarters allow: those of the day on which the event was joined, or today's.
  static void RoundsCombatGeneration(MatchSnapshot& match, const RoundsCombatMode& mode,
                                     const GenerationDataForSnapshots* generationData);
  static void RandomCombatGeneration(MatchSnapshot& match, const RandomCombatMode& mode);
  // One more round, with enemies away from the occupied places.
  static void GenerateNewRoundSnapshot(MatchSnapshot& match, const RoundsCombatMode& mode, int roundIndex,
                                       const Positions* occupiedPositions);
  static void AddRoundToPlayerAndEnemy(MatchSnapshot& match, int combatPower, int combatLootMetalevel);
  static void RegisterFightersFromCombatLevelPreset(MatchSnapshot& match, const ScenarioTrapPreset* trapPreset,
                                                    const CombatLevelPreset* levelPreset, int power, int roundIndex,
                                                    int lootMetaLevel, const Positions* alreadyOccupiedPositions);
  static void RegisterTrapsFromTrapsPreset(MatchSnapshot& match, ScenarioTrapPreset* trapsPreset);
  static std::vector<RandomGeneratedFighterInfo> GenerateRandomFighters(int numFighters, int combatMetalevel,
                                                                        const ScenarioTrapPreset* scenarioTrapPreset,
                                                                        const FighterBots::Strength& strength,
                                                                        const Positions* occupiedPositions,
                                                                        bool isAI = true,
                                                                        const FighterPresetSO* preset = nullptr);
};
