#pragma once
#include "data/world_map/GameProgress.h"
#include "rules/matches/definitions/BaseMatch.h"

// One mission of the campaign, below "Matches/CampaignMatches/NAME/NAME"; the name ends with path and place.
class CampaignMatch : public BaseMatch {
 public:
  static constexpr const char* FOLDER = "Matches/CampaignMatches";

  std::string campaignId;
  std::string pathId;
  std::string missionTitleKey;
  std::vector<int> powers;              // by difficulty
  std::vector<int> recommendedPower;    // of the player's team
  std::vector<int> expectedMetalevels;  // by difficulty
  std::string intro;
  int totalMissionIndex = 0;
  int maxFighterPower = 0;
  DESCRIBED_CLASS(CampaignMatch)

  static std::vector<CampaignMatch*> All();  // in the order in which they are played

  std::string GetName() const override { return name; }
  std::string GetResourcesFolder() const override;
  bool IsAlreadyPlayed(MatchDifficulties difficulty) const override;
  int GetTotalPower(MatchDifficulties difficulty) const override;
  int GetLootMetalevel(const MatchSnapshot& match) const override;
  void DoSavegameOperationsWhenMatchEnds(MatchResult& result) const override;
  bool HasFixedRewards(MatchDifficulties difficulty) const override;

  int PathIndex() const { return NumberInName(2); }
  int MissionIndex() const { return NumberInName(3); }
  GameProgress::CampaignResultData* GetResultsData() const;  // none before the first win

 private:
  int NumberInName(size_t piece) const;
};
