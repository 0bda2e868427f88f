#pragma once
#include "data/items/SaveableRegistry.h"
#include "engine/base/date.h"

// The player's game at a carnival's wheel. It is kept from the ticket to the end, so that the next start finds it as it
// was.
struct SpinGameData {
  std::string carnivalId;
  std::string spinRoulleteId;  // of this game, for analytics
  DateTime carnivalEnd;
  int actualRound = 0;
  int actualRetrys = 0;  // bought in this game
  int roundRetries = 0;  // and in this round
  // What is on the wheel, by slice; nothing on the dead ones. Empty until the round is begun.
  std::vector<SaveableRegistry> wheel;
  std::vector<SaveableRegistry> bag;  // won and not taken home yet
  bool isDead = false;                // the bag is lost unless the player buys himself back in
  DESCRIBED(SpinGameData)
};
