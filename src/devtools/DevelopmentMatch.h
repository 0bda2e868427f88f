#pragma once
#include "rules/matches/definitions/BaseMatch.h"

// A match that only developers play: the same enemies and the same chances each time, and nothing to win.
class DevelopmentMatch : public BaseMatch {
 public:
  static constexpr const char* FOLDER = "Matches/DevelopmentMatches/";
  int basePower = 0;
  int fixedSeed = 0, randomSeed = 0;
  DESCRIBED_CLASS(DevelopmentMatch)

  std::string GetName() const override { return "developmentId"; }
  std::string GetResourcesFolder() const override { return FOLDER + name; }
  bool IsAlreadyPlayed(MatchDifficulties) const override { return false; }
  int GetTotalPower(MatchDifficulties difficulty) const override;
  int GetLootMetalevel(const MatchSnapshot&) const override { return 0; }

  std::shared_ptr<MatchSnapshot> GenerateDefaultDevelopmentMatch(MatchDifficulties difficulty) const;
};
