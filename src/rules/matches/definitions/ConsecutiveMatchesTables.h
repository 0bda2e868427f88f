#pragma once
#include "engine/files/assets.h"
#include "engine/world/component.h"

// How hard each of several matches in a row is, by the level of the headquarters, and how many may be played.
class ConsecutiveMatchesDifficultyTable : public DataAsset {
 public:
  static constexpr float NON_PLAYABLE_DIFFICULTY = -1;
  struct DifficultyForHqLevel {
    std::vector<float> difficultyForMatches;  // by their place in the row
    int GetPlayableMatchesCount() const;
    bool IsMatchPlayable(int matchIndex) const { return GetMatchDifficulty(matchIndex) != NON_PLAYABLE_DIFFICULTY; }
    float GetMatchDifficulty(int matchIndex) const;
    DESCRIBED(DifficultyForHqLevel)
  };
  std::vector<DifficultyForHqLevel> matchesDifficultyByHqLevel;
  DESCRIBED_CLASS(ConsecutiveMatchesDifficultyTable)

  const DifficultyForHqLevel& GetMatchesDifficulty(int hqLevel) const;
};

// One such table for two matches in a row, one for three, and so on.
class ConsecutiveMatchesTables : public Component {
 public:
  static constexpr int MIN_CONSECUTIVE_MATCHES = 2;
  static ConsecutiveMatchesTables& Instance();
  std::vector<AssetRef<ConsecutiveMatchesDifficultyTable>> consecutiveMatchesDifficultyTable;
  DESCRIBED_CLASS(ConsecutiveMatchesTables)

  int GetPlayableMatchesCount(int consecutiveMatches, int hqLevel) const;
  const ConsecutiveMatchesDifficultyTable* GetTableForConsecutiveMatches(int consecutiveMatches) const;
  float GetMatchDifficultyModifier(int consecutiveMatches, int hqLevel, int matchIndex) const;
  bool IsMatchPlayable(int consecutiveMatches, int hqLevel, int matchIndex) const;
};
