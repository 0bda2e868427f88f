/*
 * Registers the tunable numbers for making matches and hands them out, from the asset where it
 * loads and otherwise from the defaults in the header.
 */
#include "rules/matches/factory/MatchsFactorySettings.h"

DESCRIBE(MatchsFactorySettings) {
  type.Base<DataAsset>();
  FIELDS(powerMultForEasy, powerMultForNormal, powerMultForHard, costDifficultyMultipliers, loseExpMultiplier,
         xpModiferByCombatDifficulty, fameModiferByCombatDifficulty, powerDifferenceFactorCurve,
         powerDifficultyVariation, difficultyProbabilityCurve, onlineHardCoinsRewardBasedOnEnemyLife,
         lifeAfterCombatCurve, trapPresetWithNoTraps, defaultFighterPresetForDummyOnlineMatches,
         rewardsAndCostsforRandomMissions, tokenRewardForRandomMatches);
}

const MatchsFactorySettings& MatchsFactorySettings::Get() {
  // Built once and kept for the whole run, so the reference handed out stays valid without an
  // asset.
  static const MatchsFactorySettings defaults;
  const auto* settings = Assets::Load<MatchsFactorySettings>("Matches/Settings");
  return settings ? *settings : defaults;
}

float MatchsFactorySettings::GetPowerMult(MatchDifficulties difficulty) const {
  switch (difficulty) {
    case MatchDifficulties::NORMAL:
      // The field names run one step behind the enum: HARD yields powerMultForNormal, 2 unless the
      // asset says otherwise.
      return powerMultForEasy;
    case MatchDifficulties::HARD:
      return powerMultForNormal;
    case MatchDifficulties::EPIC:
      return powerMultForHard;
    default:
      return 0;
  }
}
