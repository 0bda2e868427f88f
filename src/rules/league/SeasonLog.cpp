/*
 * Keeps the player's Arena counters in the saved PvpLogInfo and reports steps of a fight as
 * PlayFab events. OnSearch sets isSearched, which the later calls read to leave out fights against
 * a chosen player. Leaving early or ending the match clears the flag again, so one search is
 * closed once. OnSeason sends the totals and starts them anew when a higher season number arrives.
 */
#include "rules/league/SeasonLog.h"

#include "core/scenes/SceneSignals.h"
#include "data/matches/MatchResult.h"
#include "data/player/CurrentGame.h"
#include "data/player/MultiplayerRecords.h"
#include "online/PlayFabCore.h"

namespace {
PvpLogInfo& Own() { return CurrentGame::Multiplayer().pvpLog; }  // saved with the match
}  // namespace

// A revenge or a clan war leads to a certain player: nobody was searched for.
void SeasonLog::OnSearch(const OpponentWish& wish) {
  PvpLogInfo& log = Own();
  log.isSearched = wish.enemyUserId.empty();
  if (!log.isSearched) return;
  // A first search and two more give TotalSearches 1, TotalNextSearch 2 and NextMatchClicked 2.
  ++(wish.firstCandidate ? log.TotalSearches : log.TotalNextSearch);
  log.NextMatchClicked = wish.firstCandidate ? 0 : log.NextMatchClicked + 1;
}

void SeasonLog::OnFightStarts() {
  PvpLogInfo& log = Own();
  if (!log.isSearched) return;
  PlayFabCore::SendEvent("StartFight", {{"Started Fight", "true"},
                                        {"TimesNextBattleClicked", std::to_string(log.NextMatchClicked)},
                                        {"UserID", CurrentGame::UserId()}});
  // Zero clicks mean that the first opponent was accepted. The event above needs the count, so it
  // is reset only here.
  if (std::exchange(log.NextMatchClicked, 0) == 0) ++log.TotalBattlesFirstAccepted;
}

void SeasonLog::OnLeftBeforeFight() {
  PvpLogInfo& log = Own();
  if (!std::exchange(log.isSearched, false)) return;
  ++log.TotalCancelled;
  PlayFabCore::SendEvent("CancelledSearch",
                         {{"Result", "-1"},
                          {"Reason", "SURRENDER_BEFORE_BATTLE"},
                          {"TimesNextBattleClicked", std::to_string(std::exchange(log.NextMatchClicked, 0))},
                          {"UserID", CurrentGame::UserId()}});
}

void SeasonLog::OnMatchEnded(const MatchResult& result, int seasonScore) {
  PvpLogInfo& log = Own();
  bool won = result.IsWinner(CurrentGame::UserId());
  // Victories and defeats include fights that weren't searched for, the counters below don't: one
  // searched fight and one revenge make two results but one battle.
  ++(won ? log.TotalVictories : log.TotalDefeats);
  if (!std::exchange(log.isSearched, false)) return;
  ++log.TotalBattlesThisSeason;
  // The score is the latest total, so it replaces the old one and isn't added.
  log.TotalLeagueScoreThisSeason = seasonScore;
  std::map<std::string, std::string> body{{"UserID", CurrentGame::UserId()}};
  if (result.surrender) {
    ++log.TotalAbandons;
    body["Result"] = "-1";
    body["Reason"] = "SURRENDER_DURING_BATTLE";
  } else {
    body["Result"] = won ? "1" : "0";
    body["Score"] = std::to_string(result.m_score);
  }
  PlayFabCore::SendEvent("BattleFinished", std::move(body));
}

void SeasonLog::OnSeason(int number) {
  PvpLogInfo& log = Own();
  // The same or a lower number changes nothing, so repeated calls report a season once.
  if (log.season >= number) return;
  if (log.season > 0) {
    std::map<std::string, std::string> body{{"UserID", CurrentGame::UserId()}};
    // The first pair is spelled out to fix the element type, which the plain braces after it take
    // over.
    for (auto [name, value] : {std::pair("TotalBattlesThisSeason", &PvpLogInfo::TotalBattlesThisSeason),
                               {"TotalBattlesFirstAccepted", &PvpLogInfo::TotalBattlesFirstAccepted},
                               {"TotalLeagueScoreThisSeason", &PvpLogInfo::TotalLeagueScoreThisSeason},
                               {"TotalNextSearch", &PvpLogInfo::TotalNextSearch},
                               {"TotalSearches", &PvpLogInfo::TotalSearches},
                               {"TotalCancelled", &PvpLogInfo::TotalCancelled},
                               {"TotalVictories", &PvpLogInfo::TotalVictories},
                               {"TotalDefeats", &PvpLogInfo::TotalDefeats},
                               {"TotalAbandons", &PvpLogInfo::TotalAbandons}})
      body[name] = std::to_string(log.*value);
    PlayFabCore::SendEvent("Season Ended", std::move(body));
    log = {};
  }
  // This must follow the reset, which clears the season too. From 0 there is nothing to report,
  // and the counters are kept.
  log.season = number;
}
