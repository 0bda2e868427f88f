#pragma once
#include "data/enums/MatchDifficulties.h"
#include "data/items/RewardCollection.h"
#include "engine/base/curve.h"
#include "rules/fight/ScenarioTrapPreset.h"
#include "rules/gladiators/enemies/FighterPresetSO.h"

// What a designer sets for the making and the results of matches: "Matches/Settings". Lists by difficulty start with
// NORMAL.
class MatchsFactorySettings : public DataAsset {
 public:
  static constexpr int BASE_COMBAT_FAME = 15;
  static constexpr int BASE_XP_PER_COMBAT = 100;
  static constexpr float GAIN_XP_LEVEL_MARGIN = 1000;
  static constexpr int MIN_POWER = 10;  // of one enemy
  static constexpr int CITY_LEVEL_TO_NORMAL_ENEMY_NUMBER = 9;

  float powerMultForEasy = 1;  // for NORMAL, HARD and EPIC in this order
  float powerMultForNormal = 2;
  float powerMultForHard = 3;
  std::vector<float> costDifficultyMultipliers = {1, 1.5f, 2};
  float loseExpMultiplier = 0.5f;
  Curve xpModiferByCombatDifficulty;
  Curve fameModiferByCombatDifficulty;
  Curve powerDifferenceFactorCurve;
  Curve powerDifficultyVariation;
  Curve difficultyProbabilityCurve;
  Curve onlineHardCoinsRewardBasedOnEnemyLife;  // of attacks on the player, by what the attackers had left
  Curve lifeAfterCombatCurve;                   // from the life left to the health that is kept
  AssetRef<ScenarioTrapPreset> trapPresetWithNoTraps;
  AssetRef<FighterPresetSO> defaultFighterPresetForDummyOnlineMatches;  // as well trained as a player's own
  std::vector<FixedRewardArray> rewardsAndCostsforRandomMissions;       // by loot level
  std::vector<FixedRewardArray> tokenRewardForRandomMatches;            // by difficulty
  DESCRIBED_CLASS(MatchsFactorySettings)

  static const MatchsFactorySettings& Get();
  float GetPowerMult(MatchDifficulties difficulty) const;  // 0 for none of the three
};
