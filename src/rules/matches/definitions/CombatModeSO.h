#pragma once
#include "engine/base/curve.h"
#include "rules/fight/ScenarioTrapPreset.h"
#include "rules/matches/definitions/CombatLevelPreset.h"

struct MatchResult;

// The shape of a match: how its enemies are made, and whether they come in rounds.
class CombatModeSO : public DataAsset {
 public:
  virtual void DoCustomOperationsBeforeProccesingMatch(MatchResult& result) const {}
  DESCRIBED_CLASS(CombatModeSO)
};

using TrapPresets = std::vector<AssetRef<ScenarioTrapPreset>>;
// None, and -1, of an empty list; drawn from the general source.
ScenarioTrapPreset* DrawTrapPreset(const TrapPresets& presets, int& index);

class DefaultCombatMode : public CombatModeSO {
 public:
  AssetRef<CombatLevelPreset> enemiesPreset;
  AssetRef<ScenarioTrapPreset> trapsPreset;
  DESCRIBED_CLASS(DefaultCombatMode)
};

struct RoundParameters {
  float powerTweakModifier = 1;
  int extraLootForFixedRewards = 0;
  AssetRef<CombatLevelPreset> enemiesPreset;  // none: enemies up to chance
  DESCRIBED(RoundParameters)
};

// Several fights on end, whose enemies grow along a curve.
class RoundsCombatMode : public CombatModeSO {
 public:
  static constexpr int MAX_ROUNDS_WHEN_INFINITE = 20;
  static constexpr int MAX_HQ_LEVEL_INDEX = 19;

  bool survival = false;
  bool infinite = false;
  TrapPresets trapsPresets;
  std::vector<RoundParameters> rounds;
  Curve difficultyCurve;
  DESCRIBED_CLASS(RoundsCombatMode)

  const RoundParameters& GetRound(int roundIndex) const;  // the last one past the end
  bool IsLastRound(int roundIndex) const { return !infinite && int(rounds.size()) == roundIndex + 1; }
  int GetRoundFinalPower(int roundIndex, int basePower) const;
  int GetRoundFinalLootMetalevel(int roundIndex, int basePower, int lootMetaLevel) const;
  int GetRoundsCount(bool relativeToHq, int hqLevel) const;  // those that the headquarters allow, or all
  int GetRoundsCount() const;                                // for the player
  void DoCustomOperationsBeforeProccesingMatch(MatchResult& result) const override;
  ScenarioTrapPreset* GetRandomTrapPreset(int& index) const { return DrawTrapPreset(trapsPresets, index); }
};

// One round against enemies up to chance.
class RandomCombatMode : public CombatModeSO {
 public:
  AssetRef<CombatLevelPreset> enemiesPreset;
  TrapPresets trapsPresets;
  DESCRIBED_CLASS(RandomCombatMode)

  ScenarioTrapPreset* GetRandomTrapPreset(int& index) const { return DrawTrapPreset(trapsPresets, index); }
};

class MultiplayerCombatMode : public CombatModeSO {
 public:
  DESCRIBED_CLASS(MultiplayerCombatMode)
};
