/*
 * Sends the ranking queries as one kind of request, GetLeaderboard, which varies in its count, its
 * country and a flag that is set for the ranking around the player. Results go to the caller as
 * they come, except for the remaining time, which is cut down to the season's data.
 */
#include "online/PfLeaderboard.h"

#include "data/player/CurrentGame.h"
#include "data/player/UserInfo.h"
#include "services/Services.h"

namespace {
Backend& Boards() { return Services::Get().backend; }
}  // namespace

void PfLeaderboard::GetLeaderboardByStatistic(const std::string& statistic, Reply<const GetLeaderboardResult&> answer,
                                              int count) {
  Boards().Ask(GetLeaderboard{statistic, count, "", false}, std::move(answer));
}

void PfLeaderboard::GetLeaderboardByCountry(const std::string& statistic, const std::string& country,
                                            Reply<const GetLeaderboardResult&> answer, int count) {
  Boards().Ask(GetLeaderboard{statistic, count, country, false}, std::move(answer));
}

void PfLeaderboard::GetLeaderboardAroundUserStatistic(const std::string& statistic,
                                                      Reply<const GetLeaderboardResult&> answer, int count) {
  Boards().Ask(GetLeaderboard{statistic, count, "", true}, std::move(answer));
}

void PfLeaderboard::GetLeaderboardRemainingTime(const std::string& statistic,
                                                Reply<const GetLeaderboardRemainingTimeResult&> answer) {
  // Asks for 0 entries, as only the season's number and end are of use here. The struct is filled
  // by position: success, then the next reset, then the version.
  Boards().Ask(GetLeaderboard{statistic, 0, "", false}, [answer](const GetLeaderboardResult& result) {
    answer({result.IsSuccess(), result.answer.nextSeason, result.answer.season});
  });
}

void PfLeaderboard::UpdateStatisticPoint(const std::map<std::string, int64_t>& values,
                                         Reply<const UpdateStatisticResult&> answer) {
  // There may be no user yet; the values are then sent with an empty country.
  const UserInfo* user = CurrentGame::User();
  Boards().Ask(UpdateStatistics{values, user ? user->GetCountry() : ""}, std::move(answer));
}
