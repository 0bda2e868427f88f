/*
 * Turns a match's base power into the power and loot of each round, and tells how many rounds
 * there are. GetRound supplies the settings of a round, GetRoundFinalPower bends the base power
 * along the difficulty curve, and GetRoundFinalLootMetalevel scales loot by the power so obtained.
 * Infinite modes skip the round settings and rely on the curve alone.
 */
#include "rules/matches/definitions/CombatModeSO.h"

#include "data/matches/MatchResult.h"
#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "engine/base/log.h"
#include "engine/base/random.h"
#include "rules/matches/definitions/ConsecutiveMatchesTables.h"
#include "rules/matches/factory/MatchsFactory.h"
#include "rules/matches/factory/MatchsFactorySettings.h"

DESCRIBE(CombatModeSO) { type.Base<DataAsset>(); }
DESCRIBE(DefaultCombatMode) {
  type.Base<CombatModeSO>();
  FIELDS(enemiesPreset, trapsPreset);
}
DESCRIBE(RoundParameters) { FIELDS(powerTweakModifier, extraLootForFixedRewards, enemiesPreset); }
DESCRIBE(RoundsCombatMode) {
  type.Base<CombatModeSO>();
  FIELDS(survival, infinite, trapsPresets, rounds, difficultyCurve);
}
DESCRIBE(RandomCombatMode) {
  type.Base<CombatModeSO>();
  FIELDS(enemiesPreset, trapsPresets);
}
DESCRIBE(MultiplayerCombatMode) { type.Base<CombatModeSO>(); }

ScenarioTrapPreset* DrawTrapPreset(const TrapPresets& presets, int& index) {
  index = presets.empty() ? -1 : Random::General().Range(0, int(presets.size()));
  return index < 0 ? nullptr : presets[size_t(index)].Get();
}

const RoundParameters& RoundsCombatMode::GetRound(int roundIndex) const {
  // Static because a reference is returned, which must outlive the call.
  static const RoundParameters fresh;
  if (rounds.empty()) return fresh;
  int last = int(rounds.size()) - 1;
  // Only an index past the end is logged; a negative one becomes 0 silently.
  if (roundIndex > last)
    Log::Error(
        "[ERROR] RoundIndex out of range. Max: {0} Current Index: {1}. The current index will be clamped to the "
        "last available one",
        last, roundIndex);
  return rounds[size_t(std::clamp(roundIndex, 0, last))];
}

int RoundsCombatMode::GetRoundsCount(bool relativeToHq, int hqLevel) const {
  int all = int(rounds.size());
  return relativeToHq ? ConsecutiveMatchesTables::Instance().GetPlayableMatchesCount(all, hqLevel) : all;
}

int RoundsCombatMode::GetRoundsCount() const {
  const auto& game = CurrentGame::gameData;
  // Without a loaded game there is no headquarters level to limit by, so all rounds count.
  return GetRoundsCount(game != nullptr, game ? game->GetHqLevel() : 0);
}

void RoundsCombatMode::DoCustomOperationsBeforeProccesingMatch(MatchResult& result) const {
  MatchsFactory::SetRewardsOfRounds(*result.matchSnapshot, *this, result.GetRoundsWon(CurrentGame::UserId()));
}

int RoundsCombatMode::GetRoundFinalPower(int roundIndex, int basePower) const {
  int count = infinite ? MAX_ROUNDS_WHEN_INFINITE : int(rounds.size());
  // Runs from 0 in the first round to 1 in the last: index 2 of 5 rounds gives 0.5. A single round
  // stays at 0, which avoids dividing by zero.
  float progress = count <= 1 ? 0 : float(roundIndex) / float(count - 1);
  float tweak = infinite ? 1 : GetRound(roundIndex).powerTweakModifier;
  if (tweak == 0) {
    Log::Warning(
        "[WARNING] Fixing round with 0 powerTweak as multiplier. We don't want matches with power equal to ZERO");
    tweak = 1;
  }
  float base = float(basePower), variation = MatchsFactorySettings::Get().powerDifficultyVariation.At(base);
  // With base 1000, variation 1.5, a curve value of 0.5 and tweak 1, this is (1500 - 1000) * 0.5 +
  // 1000 = 1250.
  return int(((variation * base - base) * difficultyCurve.At(progress) + base) * tweak);
}

int RoundsCombatMode::GetRoundFinalLootMetalevel(int roundIndex, int basePower, int lootMetaLevel) const {
  int extra = infinite ? 0 : GetRound(roundIndex).extraLootForFixedRewards;
  // Guards the division below; only the fixed extra is left.
  if (basePower == 0) return extra;
  // Loot 10 with power raised from 1000 to 1250 gives 12, as the fraction is dropped. The 64-bit
  // product keeps large values from overflowing.
  return extra + int(int64_t(lootMetaLevel) * GetRoundFinalPower(roundIndex, basePower) / basePower);
}
