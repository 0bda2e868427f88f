#pragma once
#include "services/Backend.h"
#include "services/backend/StatisticRequests.h"

// Rankings of players by one of their numbers (Statistics.h), as the server has them. Whoever is no friend of raw
// answers asks the QevOnlineManager.
namespace PfLeaderboard {
using GetLeaderboardResult = BackendResult<GetLeaderboard::Answer>;
using UpdateStatisticResult = BackendResult<UpdateStatistics::Answer>;

void GetLeaderboardByStatistic(const std::string& statistic, Reply<const GetLeaderboardResult&> answer, int count);
void GetLeaderboardByCountry(const std::string& statistic, const std::string& country,
                             Reply<const GetLeaderboardResult&> answer, int count);
void GetLeaderboardAroundUserStatistic(const std::string& statistic, Reply<const GetLeaderboardResult&> answer,
                                       int count);

struct GetLeaderboardRemainingTimeResult {
  bool IsSuccess = false;
  DateTime NextReset;  // unset for a ranking without seasons
  int Version = 0;     // the number of its season
};
void GetLeaderboardRemainingTime(const std::string& statistic, Reply<const GetLeaderboardRemainingTimeResult&> answer);

// The caller's own numbers.
void UpdateStatisticPoint(const std::map<std::string, int64_t>& values, Reply<const UpdateStatisticResult&> answer);
}  // namespace PfLeaderboard
