#pragma once
#include "engine/base/type.h"

// How a fight between two sides ends, told from power and health alone. Nothing is drawn: the same sides always end
// alike. Safe on any thread; the server decides its players' fights with it.
namespace CombatOutcome {
constexpr float POWER_RELATION = 3.5f;

struct FighterSimulatorData {
  float power = 0;
  float healthRemaining = 1;  // share of its life
  float totalLife = 0;
  std::string fighterID;
  DESCRIBED(FighterSimulatorData)
};
struct CombatSimulatorData {
  std::vector<FighterSimulatorData> attackers, defenders;
  DESCRIBED(CombatSimulatorData)
};
struct FighterSimulatorResult {
  std::string fighter;
  float healthRemaining = 0;  // share of its life
};
struct CombatSimulationResult {
  std::vector<FighterSimulatorResult> attackerFighterResults, defenderFighterResults;
  float attackerDefenderRelation = 0;  // up to 1 the attackers lose, from 100 they win unhurt
  bool attackerWon = false;
};

// None when one side has nobody.
std::optional<CombatSimulationResult> SimulateMatch(CombatSimulatorData sides);
}  // namespace CombatOutcome
