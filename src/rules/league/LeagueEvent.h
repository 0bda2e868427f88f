#pragma once
#include "rules/matches/definitions/MultiplayerEvent.h"

// A step of the league's ladder, by fame.
struct DivisionInfo {
  int minMetaLevel = 0, maxMetaLevel = 1;  // of the gladiators that it pays for
  int fameToFallDivision = 0, fameToAscendDivision = 0;
  std::string divisionNameKey;
  std::string divisionSmallIcon;
  std::vector<MultiplayerEvent::SeasonConfig> seasonsConfigs;
  float GetDivisionProgress(int fame) const;  // 0 to 1
  const std::string& GetDivisionBigIcon() const { return divisionSmallIcon; }
  DESCRIBED(DivisionInfo)
};

struct CostByDifficulty {
  MatchDifficulties difficulty = MatchDifficulties::NONE;
  std::vector<QevResourcesCollection> costs;
  DESCRIBED(CostByDifficulty)
};

// The league that is always there: fame decides the division, and the division where one fights and for what.
class LeagueEvent : public MultiplayerEvent {
 public:
  static constexpr int MAX_OPPONENT_SEARCH_FOR_HARD_AND_EPIC_DIFFICULTIES = 3;
  std::vector<DivisionInfo> divisions;  // the lowest first
  std::vector<CostByDifficulty> costsByDifficulty;
  std::vector<RewardCollection> extraRewardForNormalMultiplayerEvent, extraRewardForHardMultiplayerEvent,
      extraRewardForEpicMultiplayerEvent;
  std::vector<Curve> difficultyMultipliers;  // of the opponents' power, by the main score
  DESCRIBED_CLASS(LeagueEvent)

  static LeagueEvent& Get();  // the game's one league

  int GetTotalPower(MatchDifficulties difficulty) const override;
  int GetLootMetalevel(const MatchSnapshot& match) const override;
  std::vector<RewardCollection> GetFixedRewardsSkippingHardCoinsIfNeeded(const MatchSnapshot& match) const override;
  std::vector<QevResourcesCollection> GetCosts(MatchDifficulties difficulty) const override;
  const std::vector<QevResourcesCollection>* GetCostsByDifficulty(MatchDifficulties difficulty) const;
  int GetScore1(const std::string& leaderboardId, bool accumulated) const override;  // fame
  int GetScore2(const std::string& leaderboardId, bool accumulated) const override;  // power
  const SeasonConfig* GetCurrentSeasonConfig(const UserInfo& user, DateTime serverDate) const override;
  int GetMaxSeasons(const UserInfo& user) const override;
  bool HasOpponentSearchLimit(MatchDifficulties difficulty) const override;
  int GetOpponentSearchLimit(MatchDifficulties difficulty) const override;

  const DivisionInfo& GetDivisionInfoAtIndex(int index) const;  // the last one past the end
  int GetMaxDivisions(bool startAtOne) const { return int(divisions.size()) - !startAtOne; }
  int GetDivisionBasedOnFame(int fame) const;
  // Where that fame settles, from the present division on.
  const DivisionInfo& CheckDivisionChange(int fame, int currentIndex, int& newIndex) const;

 protected:
  void OnLoaded() override;
};

// For a while only: every match adds to the player's score.
class ScoredEvent : public MultiplayerEvent {
 public:
  DESCRIBED_CLASS(ScoredEvent)
  int GetLootMetalevel(const MatchSnapshot& match) const override;
  void DoSavegameOperationsWhenMatchEnds(MatchResult& result) const override;
  std::vector<RewardCollection> GetFixedRewardsSkippingHardCoinsIfNeeded(const MatchSnapshot& match) const override;
  int GetScore1(const std::string& leaderboardId, bool accumulated) const override;
  int GetScore2(const std::string& leaderboardId, bool accumulated) const override;  // level
  int CalculateMatchScore(const MatchResult& result) const;
};
