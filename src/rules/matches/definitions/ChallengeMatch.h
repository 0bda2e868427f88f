#pragma once
#include "rules/matches/definitions/BaseMatch.h"

// A match beside the campaign, below "Matches/RandomMatches". Its enemies are as strong as the player's own gladiators.
class ChallengeMatch : public BaseMatch {
 public:
  static constexpr const char* FOLDER = "Matches/RandomMatches/";
  bool isAChallenge = true;  // whose wins lead to a harder one
  DESCRIBED_CLASS(ChallengeMatch)

  std::string GetName() const override;  // another one at each call
  std::string GetResourcesFolder() const override { return FOLDER + name; }
  bool IsAlreadyPlayed(MatchDifficulties) const override { return false; }
  int GetTotalPower(MatchDifficulties difficulty) const override;
  int GetLootMetalevel(const MatchSnapshot& match) const override;  // of the power that was asked for last
  void DoSavegameOperationsWhenMatchEnds(MatchResult& result) const override;

 private:
  mutable float tempDifficultyMultiplier = -1;
};

// Challenges for one arena, or for all.
struct RandomMatchesCollection {
  static constexpr const char* COMPATIBLE_WITH_ALL_LEVELS_KEYWORD = "ALL";
  std::string levelId;
  std::vector<AssetRef<ChallengeMatch>> randomMatches;
  DESCRIBED(RandomMatchesCollection)

  // The first that serves that arena, or any; with the arena where it is fought. None of an empty list.
  static const RandomMatchesCollection* SearchRandomMatchesForLevel(const std::string& level,
                                                                    const std::vector<RandomMatchesCollection>& all,
                                                                    std::string& OutBattleArenaSceneName);
};
