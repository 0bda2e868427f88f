/*
 * Turns the running fight into plain numbers for CombatOutcome and writes a result to the log.
 * GenerateSimulationData reads both sides from the CombatManager through
 * GenerateFighterSimulationData; the caller passes the data on to SimulateMatch and may print what
 * comes back.
 */
#include "rules/matches/simulation/CombatSimulator.h"

#include "engine/base/log.h"
#include "rules/matches/CombatManager.h"

DESCRIBE(CombatSimulator) { type.Base<Component>(); }

CombatSimulator::CombatSimulatorData CombatSimulator::GenerateSimulationData(const CombatManager& combat) {
  return {GenerateFighterSimulationData(combat.GetFighters(true)),
          GenerateFighterSimulationData(combat.GetFighters(false))};
}

std::vector<CombatOutcome::FighterSimulatorData> CombatSimulator::GenerateFighterSimulationData(
    const std::vector<AbstractFighter*>& fighters) {
  std::vector<CombatOutcome::FighterSimulatorData> all;
  // The values are filled in by position and must keep the order of FighterSimulatorData. The
  // first three are all floats, so a swap would still compile.
  for (AbstractFighter* fighter : fighters)
    all.push_back({float(fighter->MyStats->GetPower(false)), fighter->MyLifeModule->GetPercentage(),
                   fighter->MyLifeModule->GetMaxLife(), fighter->GetFighterId()});
  return all;
}

void CombatSimulator::PrintCombatSimulationResult(const CombatSimulationResult& result) {
  auto print = [&](const char* side, const auto& fighters) {
    Log::Info("Simulated combat result: {0} {1}   ({2})", side, result.attackerDefenderRelation > 0 ? "WIN" : "LOSE",
              result.attackerDefenderRelation);
    for (auto& fighter : fighters)
      Log::Info("{0} Fighter ID: {1}  Health Remaining:  {2}", side, fighter.fighter, fighter.healthRemaining);
  };
  print("Attacker", result.attackerFighterResults);
  print("Defender", result.defenderFighterResults);
}
