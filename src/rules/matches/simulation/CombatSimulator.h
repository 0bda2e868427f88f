/*
 * Links a running fight to CombatOutcome, which knows only numbers. The static methods gather the
 * data, pass it on and log the result, and need no component to exist.
 */
#pragma once
#include "engine/world/component.h"
#include "rules/matches/simulation/CombatOutcome.h"

class AbstractFighter;
class CombatManager;

// The fight that runs, told to its end. The attackers are the player's side.
class CombatSimulator : public Component {
 public:
  using CombatSimulatorData = CombatOutcome::CombatSimulatorData;
  using CombatSimulationResult = CombatOutcome::CombatSimulationResult;
  static inline Ref<CombatSimulator> Instance;
  DESCRIBED_CLASS(CombatSimulator)

  static CombatSimulatorData GenerateSimulationData(const CombatManager& combat);
  static std::vector<CombatOutcome::FighterSimulatorData> GenerateFighterSimulationData(
      const std::vector<AbstractFighter*>& fighters);
  static std::optional<CombatSimulationResult> SimulateMatch(CombatSimulatorData data) {
    // The data comes by value because the reckoning scales the powers in place; a caller's own
    // copy stays as it was.
    return CombatOutcome::SimulateMatch(std::move(data));
  }
  static void PrintCombatSimulationResult(const CombatSimulationResult& result);

 protected:
  void OnCreate() override { Instance = this; }
};
