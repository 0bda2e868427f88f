#pragma once
#include "rules/matches/definitions/BaseMatch.h"

class ScenarioTrapPreset;

// A match that only developers play: the same enemies and the same chances each time, and nothing to pay.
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

  static const DevelopmentMatch& Find(std::string_view name);  // a fault without it
  std::shared_ptr<MatchSnapshot> GenerateDefaultDevelopmentMatch(MatchDifficulties difficulty) const;
  // Against copies of these gladiators, on the free cells of the traps' layout. Rounds without a layout, and all after
  // the first, have enemies of their own.
  std::shared_ptr<MatchSnapshot> GenerateDummyMatch(const std::string& scenario, ScenarioTrapPreset* trapPresets,
                                                    const std::vector<std::shared_ptr<FighterData>>& fighters) const;

 private:
  std::shared_ptr<MatchSnapshot> Begin(MatchDifficulties difficulty) const;
};
