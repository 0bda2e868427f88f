#pragma once
#include "data/live_ops/EventProgress.h"

// The player's progress in one single-player event.
struct SinglePlayerEventData : EventProgress {
  int currentScore = 0;
  DESCRIBED(SinglePlayerEventData)
};
