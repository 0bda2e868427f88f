#pragma once
#include "engine/base/type.h"

// The player's part in one clan chest challenge.
struct ClanChestChallengeParticipation {
  std::string m_id;
  bool m_participed = false;
  int m_score = 0;          // what his fights brought to it
  bool m_consumed = false;  // the chest was claimed or given up
  DESCRIBED(ClanChestChallengeParticipation)
};
