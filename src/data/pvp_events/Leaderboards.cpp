/*
 * Describes the fields of two ranking records and turns each record into a line of readable text.
 */
#include "data/pvp_events/Leaderboards.h"

#include "engine/base/log.h"

DESCRIBE(ShardRowData) {
  FIELDS(m_playerId, m_playerName, m_ranking, m_score1, m_score2, cityLevel, division, fame, country);
}
DESCRIBE(LeaderboardPlayerInfo) {
  FIELDS(eventId, userId, username, playerRank, gameDataUploadId, nationality, score1, score2, isOnline);
}

std::string ShardRowData::ToString() const {
  // The ranking is printed as stored, counted from 0, so the leader shows as #0. The number after
  // "Power" is m_score2.
  return Log::Fill("#{0} {1} Score: {2} Power: {3}",
                   {std::to_string(m_ranking), m_playerName, std::to_string(m_score1), std::to_string(m_score2)});
}
std::string LeaderboardPlayerInfo::ToString() const {
  return Log::Fill("[LeaderboardPlayerInfo] UserName:{0} UserId:{1} GameDataUploadId:{2}",
                   {username, userId, gameDataUploadId});
}
