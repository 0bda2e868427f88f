#pragma once
#include "engine/base/date.h"

// The goal that a clan has in common each week: what its members win in fights against other players adds up, and opens
// one of three chests for everybody who took part.

struct ClanChestChallengeLeaderBoardEntry {
  int m_position = 0;  // from 1
  std::string m_playerName;
  int m_score = 0;
  std::string m_userID;
  DESCRIBED(ClanChestChallengeLeaderBoardEntry)
};

struct ClanChestChallenge {
  std::string m_id;
  std::vector<ClanChestChallengeLeaderBoardEntry> m_leaderBoard;
  DateTime m_endDate;
  int m_members = 0;  // the goals follow from it, where it has none of its own
  std::vector<int> m_goals;
  int GetChallengeScore() const;
  int GetUserScore(const std::string& userId) const;
  DESCRIBED(ClanChestChallenge)
};

// The challenge of the caller's clan, and how the one ended that he took part in; no id: none.
struct GetClanChestChallengeData {
  static constexpr int LEAST_MEMBERS = 2;  // that a clan begins one with
  std::string takenPartIn;
  struct Answer {
    std::optional<ClanChestChallenge> running;
    std::optional<ClanChestChallenge> ended;
    bool hasLeft = false;  // the clan whose challenge he took part in
    DESCRIBED(Answer)
  };
  DESCRIBED(GetClanChestChallengeData)
};

// All that the caller has brought to a challenge so far, so that it may be told again.
struct PostClanChestLeaderBoard {
  std::string challengeId;
  int score = 0;
  struct Answer {
    DESCRIBED(Answer)
  };
  DESCRIBED(PostClanChestLeaderBoard)
};
