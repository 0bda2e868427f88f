#pragma once
#include "engine/standard.h"

enum class MatchDifficulties : int32_t;

// Matches without a power of their own take it from the player's gladiators: between the three weakest and the three
// strongest.
class EnemyPower {
 public:
  // The progress, -1 to 1, counts where the balance is used; otherwise it is up to chance. What it came to, 0 to 1, is
  // what the loot level follows.
  static int GetCombatPowerBasedOnUserFighters(bool useDifficultyBalance, float progress, MatchDifficulties difficulty,
                                               float& difficultyProgress);
  // 0 to 1: as the balance says, -1 to 1, or up to chance.
  static float GetDifficultyProgress(bool useDifficultyBalance, float balance);
  static int GetCombatLootMetalevelBasedOnUserFighters(float difficultyProgress);
};
