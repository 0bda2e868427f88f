/*
 * Fetches rankings and turns the server's entries into Leaderboard rows, and in the other
 * direction tells the server the player's name and numbers. Queries that answer with a table share
 * one path: Read wraps the caller's answer, and RowOf and NameOf shape each entry. The name is
 * sent only when it differs from the one last told, which is remembered here for the whole run of
 * the game. UpdatePlayerStatistics sends both, the name first.
 */
#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "data/player/UserInfo.h"
#include "data/pvp_events/Leaderboards.h"
#include "engine/base/log.h"
#include "engine/files/background.h"
#include "online/OwnName.h"
#include "online/PfLeaderboard.h"
#include "online/PlayFabCore.h"
#include "online/QevOnlineManager.h"
#include "services/Backend.h"
#include "services/Services.h"
#include "services/backend/NameRequests.h"

namespace {
constexpr const char* NO_NAME = "No Name";
constexpr int PLAYERS_PER_SHARD = 20;

// The player's own is the one that stands over his city, whatever the server knows.
std::string NameOf(const PlayerProfile& player) {
  // The own row is found by its id, so a new name shows in the ranking at once, even before the
  // server has heard of it.
  const UserInfo* user = CurrentGame::User();
  if (user && user->GetUserId() == player.playerId) return user->GetUserName();
  return player.name.empty() ? NO_NAME : player.name;
}

// The first score comes from the player's profile, the second from the entry of the ranking that
// was asked for, so in an event's ranking they are different things. A division below 0 is shown
// as 0.
ShardRowData RowOf(const GetLeaderboard::Entry& entry) {
  const PlayerProfile& player = entry.player;
  return {.m_playerId = player.playerId,
          .m_playerName = NameOf(player),
          .m_ranking = entry.place,
          .m_score1 = player.leagueScore,
          .m_score2 = int(entry.value),
          .cityLevel = player.cityLevel,
          .division = std::max(0, player.division),
          .fame = player.fame,
          .country = player.country};
}

// Rows keep the order of the server's entries. The player's own row is kept apart from them and
// stays at its defaults when the server sends none. After a failure the caller still gets a table,
// so he has to go by the flag.
Reply<const PfLeaderboard::GetLeaderboardResult&> Read(const Mortal* owner, Reply<bool, const Leaderboard&> answer) {
  return {owner, [answer](const PfLeaderboard::GetLeaderboardResult& result) {
            Leaderboard board{{}, {}, result.answer.players, result.answer.nextSeason};
            for (auto& entry : result.answer.entries) board.rows.push_back(RowOf(entry));
            if (result.answer.own) board.own = RowOf(*result.answer.own);
            answer(result.IsSuccess(), board);
          }};
}

// The id belongs to it: when another player signs in on this device with the same name, it has to
// be told again for him.
std::pair<std::string, std::string> told;  // whose name the server knows, and which

// Without his numbers nobody meets him: whoever makes the game hears of it.
void TellFailure(const BackendError& error) {
  Log::Warning("[WARNING] The player's numbers were not taken: {0}", error.message);
  PlayFabCore::SendEvent("UpdatePlayerStatistics Error", {{"Error", error.message}});
}
}  // namespace

// Can be called after every upload, since an unchanged name costs no request. Once "Mia" is told
// for a player, further calls return at once until either the name or the player changes. A player
// without a name has nothing to tell.
void OwnName::Tell() {
  const UserInfo* user = CurrentGame::User();
  std::pair now{CurrentGame::UserId(), user ? user->GetUserName() : ""};
  if (now.second.empty() || now == told) return;
  Services::Get().backend.Ask(ChangeUserName{now.second}, [now](const auto& result) {
    // Any answer from the server counts as told, even a refusal, so that a name it won't take
    // isn't sent again after each upload. Only a missing connection leaves it open for the next
    // call. The pair is the one that was sent, not the one that may hold by now.
    if (result.error.code != BackendErrorCode::NoConnection) told = now;
  });
}

void QevOnlineManager::ChangeUserName(const std::string& name, Reply<bool, const std::string&> answer) {
  told = {};  // the answer may get lost: then the city's own name is told again
  Services::Get().backend.Ask(::ChangeUserName{name},
                              [answer](const auto& result) { answer(result.IsSuccess(), result.answer.name); });
}

void QevOnlineManager::GetGlobalLeaderboard(int count, Reply<bool, const Leaderboard&> answer) {
  PfLeaderboard::GetLeaderboardByStatistic(LEAGUE_SCORES, Read(this, std::move(answer)), count);
}

void QevOnlineManager::GetLocalLeaderboard(int count, const std::string& country,
                                           Reply<bool, const Leaderboard&> answer) {
  PfLeaderboard::GetLeaderboardByCountry(LEAGUE_SCORES, country, Read(this, std::move(answer)), count);
}

void QevOnlineManager::GetEventLeaderboard(const std::string& statistic, int ownScore, int count,
                                           Reply<bool, const Leaderboard&> answer) {
  // Doesn't look at what it is given: the ranking is fetched even when the score before it was not
  // taken.
  auto ask = [this, statistic, count, answer](const auto&) {
    PfLeaderboard::GetLeaderboardByStatistic(statistic, Read(this, answer), count);
  };
  // Without points there is nothing to report, and the 0 is a mere filler for the argument.
  // Otherwise the ranking waits for the answer to the score, so that it can already include it.
  if (ownScore <= 0) return ask(0);
  PfLeaderboard::UpdateStatisticPoint({{statistic, ownScore}}, {this, ask});
}

void QevOnlineManager::GetSocialLeaderboard(int count, std::vector<std::string> friends,
                                            Reply<bool, const Leaderboard&> answer) {
  // No friends is a success with an empty table, not a failure. The server isn't asked, but the
  // answer still comes in a later frame like the others.
  if (friends.empty()) return Background::OnMainThread([answer] { answer(true, {}); });
  Services::Get().backend.Ask(GetLeaderboard{LEAGUE_SCORES, count, "", false, std::move(friends)},
                              Read(this, std::move(answer)));
}

void QevOnlineManager::GetShard(Reply<bool, const Leaderboard&> answer) {
  PfLeaderboard::GetLeaderboardAroundUserStatistic(LEAGUE_SCORES, Read(this, std::move(answer)), PLAYERS_PER_SHARD);
}

void QevOnlineManager::GetPositionInLeaderBoard(Reply<int> answer) {
  PfLeaderboard::GetLeaderboardAroundUserStatistic(
      LEAGUE_SCORES,
      {this, [answer](const auto& result) { answer(result.answer.own ? result.answer.own->place : -1); }}, 0);
}

void QevOnlineManager::UpdatePlayerStatistics(Reply<bool> answer) {
  const UserInfo* user = CurrentGame::User();
  // All three are needed: the numbers come from both the profile and the city, and they may only
  // go out for a player whose city is settled.
  if (!user || !CurrentGame::gameData || !IsReady()) {
    Background::OnMainThread([answer] { answer(false); });
    return;
  }
  GameData& game = *CurrentGame::gameData;
  // Looked up with find, because asking with [] would add the resource to the city when it isn't
  // there. A missing one counts as 0.
  auto gems = game.resources.find("HARD_COIN");
  std::map<std::string, int64_t> values{{"Power", game.GetBestFightersPower(false)},
                                        {"Fame", user->GetFame()},
                                        {"Gems", gems == game.resources.end() ? 0 : gems->second},
                                        {"CityLevel", user->GetLevel()},
                                        {"Division", user->GetDivision()},
                                        {"XP", user->GetXp()},
                                        {"Prestige", user->GetPrestige()},
                                        {"HqLevel", game.GetHqLevel()}};
  // No number goes out below 0: a division of -1, for example, is told as 0.
  for (auto& [name, value] : values) value = std::max<int64_t>(0, value);
  // Nobody waits for the name; the numbers are sent whether or not it is taken.
  OwnName::Tell();
  PfLeaderboard::UpdateStatisticPoint(values, {this, [answer](const auto& result) {
                                                 if (result.error) TellFailure(result.error);
                                                 answer(result.IsSuccess());
                                               }});
}
