#pragma once
#include "engine/base/date.h"

// Records that carry rankings from the server to the windows. They are never saved.

// One player in a ranking.
struct ShardRowData {
  std::string m_playerId;
  std::string m_playerName;
  int m_ranking = 0;  // from 0
  int m_score1 = 0;   // points in the league's season
  int m_score2 = 0;   // by which this ranking goes
  int cityLevel = 0;  // from 0
  int division = 0;
  int fame = 0;
  std::string country;  // two letters; may be none
  std::string ToString() const;
  DESCRIBED(ShardRowData)
};

// The part of a ranking that was asked for.
struct Leaderboard {
  std::vector<ShardRowData> rows;   // the best first
  std::optional<ShardRowData> own;  // none when the player does not stand in this ranking
  int players = 0;                  // in the whole of it
  DateTime end;                     // of its season; unset where there is none
};

// Somebody who could be fought in an event.
struct LeaderboardPlayerInfo {
  std::string eventId;
  std::string userId;
  std::string username;
  std::string playerRank;
  std::string gameDataUploadId;  // of his save, which the fight needs
  std::string nationality;
  int score1 = 0;
  int score2 = 0;
  bool isOnline = false;
  std::string ToString() const;
  DESCRIBED(LeaderboardPlayerInfo)
};
