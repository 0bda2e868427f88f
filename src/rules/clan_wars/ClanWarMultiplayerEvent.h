#pragma once
#include "rules/matches/definitions/MultiplayerEvent.h"

class ClanWarsCapturePoint;

// A fight for a place of the clan war, which decides about arena, limits, difficulty and fame. A win counts for the
// clan: by the health that is left, one to three points.
class ClanWarMultiplayerEvent : public MultiplayerEvent {
 public:
  static constexpr int LOW_HEALTH_WINNING_SCORE = 1, NORMAL_HEALTH_WINNING_SCORE = 2, HIGH_HEALTH_WINNING_SCORE = 3;
  static constexpr int WINNING_CLANXP_FOR_WIN_A_BATTLE = 1;
  static constexpr float LOW_HEALTH_UMBRAL = 0.25f, HIGH_HEALTH_UMBRAL = 0.75f;
  static Event<int, int> OnFought;  // for which place, by its index, and the points that it brings
  DESCRIBED_CLASS(ClanWarMultiplayerEvent)

  void SetClanWarCapturePoint(ClanWarsCapturePoint& point);
  int GetClanXpReward() const { return WINNING_CLANXP_FOR_WIN_A_BATTLE; }
  int GetClanFameReward() const;
  QevResourcesCollection GetTokenReward() const;  // which the war's end pays

  int CalculateMatchScore(const MatchResult& result) const;
  void DoSavegameOperationsWhenMatchEnds(MatchResult& result) const override;
  bool IsForClan() const override { return true; }
  int GetTotalPower(MatchDifficulties difficulty) const override;
  int GetLootMetalevel(const MatchSnapshot& match) const override;
  std::vector<RewardCollection> GetFixedRewardsSkippingHardCoinsIfNeeded(const MatchSnapshot& match) const override;
  int GetScore1(const std::string&, bool) const override { return 0; }
  int GetScore2(const std::string&, bool) const override { return 0; }
  int GetCurrentSeasonConfigIndex(const UserInfo&, DateTime) const override { return 0; }
  int GetOpponentSearchLimit(MatchDifficulties) const override { return 1; }

 private:
  Ref<ClanWarsCapturePoint> clanWarCapturePoint;  // that is attacked
};
