#pragma once
#include "data/pvp_events/Leaderboards.h"
#include "engine/ui/rows.h"
#include "engine/ui/scroll_view.h"
#include "windows/common/prices/QevResourceIconPair.h"
#include "windows/league/MultiplayerEventInfo.h"

struct MultiplayerPrize;

// A line of the season's table: who, with how many points, and what these bring so far.
class MultiplayerRow : public Component {
 public:
  DESCRIBED_CLASS(MultiplayerRow)
  void Initialize(const ShardRowData& row, const MultiplayerPrize* prize);
  void AnimRewards(float delay);  // shows them as just won
  void OnRowClick();              // the ways to that player

 private:
  std::string m_playerId;
  Ref<Text> m_ranking, m_playerName, m_score;
  RowList<QevResourceIconPair> m_rewards;
};

// The league: who the player is in it, the season's table, and, when a season has ended, what it has brought.
class MultiplayerEventInfoWithDifficulty : public MultiplayerEventInfo, public PressesAtOnce {
 public:
  static constexpr const char* SCORE_KEY = "MP_LAST_SCORE";
  static int GetSeenScore();  // the points that the player has seen last on this device
  DESCRIBED_CLASS(MultiplayerEventInfoWithDifficulty)
  void Initialize(MultiplayerEvent& event, EventFoot& foot) override;
  void OnClose() override;
  MatchDifficulties GetDifficulty() const override { return difficulty_; }

 protected:
  void OnCreate() override;
  void OnFrame() override;
  void ShowStanding(const EventStanding& standing) override;

 private:
  void RefreshContent();
  void ShowDivision();
  void ChooseDifficulty(MatchDifficulties difficulty);
  void GetLeagueRanking();
  void RefreshRows();
  void SetupSeasonEndContent();
  void OnClaimButtonClicked();
  void UpdateScoreBar();
  void SetBarScoreValue(int score);
  void KeepSeenScore(int score);
  void RevealPrizes();

  Ref<Image> m_leagueIcon, nextDivision, endDivision;
  Ref<Text> m_leagueText, divisionName, m_timeLeftText, m_progressText, m_errorMessage, m_noRewardsText, endPlace;
  Ref<Text> endDivisionName;
  Ref<Bar> fameBar, m_progressBar;
  Ref<Object> running, season, m_endContent, endRewardsParent;
  Ref<ScrollView> m_rowsRoot;
  RowList<MultiplayerRow> m_rows;
  RowList<QevResourceIconPair> m_endRewards;

  MatchDifficulties difficulty_ = MatchDifficulties::NORMAL;
  int m_lastScore = -1;  // shown last; -1: not read yet
  int m_scoreTmp = 0;    // on its way to the present one
  float barStep_ = 0;
  float ownPlace_ = 0;  // to which the table was scrolled by itself
  bool opensPrize_ = false;
};
