/*
 * Describes a fighter's result and folds the results of several rounds into one. Experience adds
 * up, the highest level wins, and health, power and level progress come from the round merged
 * last, so rounds have to be merged in the order they were fought.
 */
#include "data/matches/FighterResult.h"

#include "engine/base/log.h"

DESCRIBE(FighterResult) {
  type.Name("MatchResult.FighterResult");
  FIELDS(fighterId, xp, level, currentLevelProgress, healthProgressDiff, originalNormalizedHealth, normalizedHealth,
         startingNormalizedHealth, unboostedHealthNormalized, trainingLossRefreshedFeedback, power, isDead,
         xpGainReason);
}

void FighterResult::MergeResultFromOtherRound(const FighterResult& other) {
  if (other.fighterId != fighterId)
    Log::Error("[ERROR] Error, you can't merge fighter results from different fighters");
  xp += other.xp;
  level = std::max(level, other.level);
  currentLevelProgress = other.currentLevelProgress;
  healthProgressDiff = other.healthProgressDiff;
  normalizedHealth = other.normalizedHealth;
  originalNormalizedHealth = other.originalNormalizedHealth;
  power = other.power;
  trainingLossRefreshedFeedback |= other.trainingLossRefreshedFeedback;
  // LevelClamped sticks: a later round with another reason does not take it back.
  if (other.xpGainReason == XpGainReason::LevelClamped) xpGainReason = XpGainReason::LevelClamped;
}
