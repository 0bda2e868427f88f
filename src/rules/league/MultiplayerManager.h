#pragma once
#include "data/pvp_events/Leaderboards.h"
#include "engine/world/component.h"
#include "online/Outbox.h"
#include "rules/league/EloConfiguration.h"
#include "rules/league/MultiplayerPrize.h"
#include "rules/league/server/LeagueRequests.h"

class MultiplayerEvent;
class RewardsRegistry;
struct MatchResult;

// The player's standing in the league: points and place in the season that runs, what the last one brought, and the
// hidden rating.
class MultiplayerManager : public Component {
 public:
  static constexpr float TIMEOUT = 20;  // seconds for an answer
  static Ref<MultiplayerManager> Instance;
  static Event<> OnRefresh;

  int arenaLevel = 0;  // of the city that gets its Arena, counted from 1
  int m_minPointsToWinPrize = 1000;
  std::vector<MultiplayerPrize> m_rewards;  // the best first; each asks for less points than the one before
  EloConfiguration m_eloConfiguration;
  DESCRIBED_CLASS(MultiplayerManager)

  static bool HasArena();
  void Initialize();
  void RefreshServerData();  // a fetch that runs begins anew
  void CallRefresh() { OnRefresh.Raise(); }
  bool WaitingForServer() const { return isFetching_; }
  bool HasData() const { return hasData_; }  // points and table that belong together
  bool IsOutdated() const;                   // it is time to ask again, for whoever shows them

  const std::vector<ShardRowData>& Leaderboard() const { return m_leaderboard; }  // those about the player
  int Score() const { return m_score; }
  int MinScore() const { return m_minPointsToWinPrize; }
  DateTime SeasonEndDate() const { return m_seasonEnd; }
  TimeSpan TimeLeft() const;
  // Of the season that has ended and still has to be taken note of.
  bool SeasonHasEnded() const { return ended_.has_value(); }
  int SeasonRanking() const { return ended_ ? ended_->place : 0; }  // from 1
  int EndedScore() const { return ended_ ? ended_->score : 0; }

  // What so many points bring at the end; none below the least.
  const MultiplayerPrize* PrizeFor(int score) const;
  // Takes note of the ended season: its prize waits in the saved game from now on, once. None when there was none.
  std::shared_ptr<RewardsRegistry> ClaimPrize();

  void OnOpponentMet(const std::string& opponent);  // only a fight against him can count

  int Elo() const { return m_elo; }
  float GetEloModifier() const;
  void ModifyElo(EloModifierType type) { SetElo(m_eloConfiguration.ModifyElo(type, m_elo)); }
  void SetElo(int elo);
  void PlayerAuthenticated(TimeSpan timeAway);
  void OnStorePurchase(const std::string& transaction, bool completed);

 protected:
  void OnCreate() override;

 private:
  void OnMatchEnded(const MultiplayerEvent& event, MatchResult& result);
  void PostMatchResult(ReportMatch report);
  void SendReports();          // also of matches whose end the server did not hear of
  int PointsUnderWay() const;  // of those matches
  void ForgetEndedSeason();
  Routine Fetch();
  bool HasToGreet() const;  // he has signed in since, perhaps long after the start
  std::vector<ShardRowData> m_leaderboard;
  std::optional<GetLeague::EndedSeason> ended_;
  int m_score = 0, m_elo = 0;
  DateTime m_seasonEnd, asked_, told_;
  RoutineHandle fetch_;
  bool isFetching_ = false, hasData_ = false;
  Outbox<BeginMatch> begun_{"MP_UNSENT_MATCHES", {BackendErrorCode::InvalidRequest}};
  Outbox<ReportMatch> reports_{"MP_UNSENT_REPORTS", {BackendErrorCode::InvalidRequest}};
  DateTime greeted_;  // at the sign-in of that time
};
