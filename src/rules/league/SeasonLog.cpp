#include "rules/league/SeasonLog.h"

#include "core/scenes/SceneSignals.h"
#include "data/matches/MatchResult.h"
#include "data/player/CurrentGame.h"
#include "engine/files/json.h"
#include "engine/files/preferences.h"
#include "online/PlayFabCore.h"

namespace {
constexpr const char* SEASON_LOG = "MP_SEASON_LOG";

struct PvpLogInfo {
  std::string UserId;  // whose it is: another player on this device begins his own
  int season = 0;      // 0 until the server has told one
  int TotalBattlesThisSeason = 0;
  int TotalBattlesFirstAccepted = 0;  // against the first opponent who was offered
  int TotalLeagueScoreThisSeason = 0;
  int TotalNextSearch = 0;
  int TotalSearches = 0;
  int TotalCancelled = 0;  // left before the fight
  int TotalVictories = 0;
  int TotalDefeats = 0;
  int TotalAbandons = 0;     // left during the fight
  int NextMatchClicked = 0;  // since the last search
  bool isSearched = false;   // the fight that comes, or runs, is against somebody who was searched for
  DESCRIBED(PvpLogInfo)
};
DESCRIBE(PvpLogInfo) {
  FIELDS(UserId, season, TotalBattlesThisSeason, TotalBattlesFirstAccepted, TotalLeagueScoreThisSeason, TotalNextSearch,
         TotalSearches, TotalCancelled, TotalVictories, TotalDefeats, TotalAbandons, NextMatchClicked, isSearched);
}

// Reads the player's log, and keeps it when something in it has changed.
class OwnLog {
 public:
  OwnLog() : kept_(Preferences::GetText(SEASON_LOG)) {
    bool isRead = !kept_.empty() && FromJson(kept_, log_);
    if (!isRead || log_.UserId != CurrentGame::UserId()) log_ = {.UserId = CurrentGame::UserId()};
  }
  ~OwnLog() {
    std::string text = ToJson(log_);
    if (text == kept_) return;
    Preferences::SetText(SEASON_LOG, text);
    Preferences::Flush();
  }
  OwnLog(const OwnLog&) = delete;
  PvpLogInfo* operator->() { return &log_; }
  PvpLogInfo& operator*() { return log_; }

 private:
  std::string kept_;
  PvpLogInfo log_;
};
}  // namespace

// A revenge or a clan war leads to a certain player: nobody was searched for.
void SeasonLog::OnSearch(const OpponentWish& wish) {
  OwnLog log;
  log->isSearched = wish.enemyUserId.empty();
  if (!log->isSearched) return;
  ++(wish.firstCandidate ? log->TotalSearches : log->TotalNextSearch);
  log->NextMatchClicked = wish.firstCandidate ? 0 : log->NextMatchClicked + 1;
}

void SeasonLog::OnFightStarts() {
  OwnLog log;
  if (!log->isSearched) return;
  PlayFabCore::SendEvent("StartFight", {{"Started Fight", "true"},
                                        {"TimesNextBattleClicked", std::to_string(log->NextMatchClicked)},
                                        {"UserID", log->UserId}});
  if (std::exchange(log->NextMatchClicked, 0) == 0) ++log->TotalBattlesFirstAccepted;
}

void SeasonLog::OnLeftBeforeFight() {
  OwnLog log;
  if (!std::exchange(log->isSearched, false)) return;
  ++log->TotalCancelled;
  PlayFabCore::SendEvent("CancelledSearch",
                         {{"Result", "-1"},
                          {"Reason", "SURRENDER_BEFORE_BATTLE"},
                          {"TimesNextBattleClicked", std::to_string(std::exchange(log->NextMatchClicked, 0))},
                          {"UserID", log->UserId}});
}

void SeasonLog::OnMatchEnded(const MatchResult& result, int seasonScore) {
  OwnLog log;
  bool won = result.IsWinner(log->UserId);
  ++(won ? log->TotalVictories : log->TotalDefeats);
  if (!std::exchange(log->isSearched, false)) return;
  ++log->TotalBattlesThisSeason;
  log->TotalLeagueScoreThisSeason = seasonScore;
  std::map<std::string, std::string> body{{"UserID", log->UserId}};
  if (result.surrender) {
    ++log->TotalAbandons;
    body["Result"] = "-1";
    body["Reason"] = "SURRENDER_DURING_BATTLE";
  } else {
    body["Result"] = won ? "1" : "0";
    body["Score"] = std::to_string(result.m_score);
  }
  PlayFabCore::SendEvent("BattleFinished", std::move(body));
}

void SeasonLog::OnSeason(int number) {
  OwnLog log;
  if (log->season >= number) return;
  if (log->season > 0) {
    std::map<std::string, std::string> body{{"UserID", log->UserId}};
    for (auto [name, value] : {std::pair("TotalBattlesThisSeason", &PvpLogInfo::TotalBattlesThisSeason),
                               {"TotalBattlesFirstAccepted", &PvpLogInfo::TotalBattlesFirstAccepted},
                               {"TotalLeagueScoreThisSeason", &PvpLogInfo::TotalLeagueScoreThisSeason},
                               {"TotalNextSearch", &PvpLogInfo::TotalNextSearch},
                               {"TotalSearches", &PvpLogInfo::TotalSearches},
                               {"TotalCancelled", &PvpLogInfo::TotalCancelled},
                               {"TotalVictories", &PvpLogInfo::TotalVictories},
                               {"TotalDefeats", &PvpLogInfo::TotalDefeats},
                               {"TotalAbandons", &PvpLogInfo::TotalAbandons}})
      body[name] = std::to_string((*log).*value);
    PlayFabCore::SendEvent("Season Ended", std::move(body));
    *log = {.UserId = CurrentGame::UserId()};
  }
  log->season = number;
}
