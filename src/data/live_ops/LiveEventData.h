#pragma once
#include "data/items/SaveableRegistry.h"
#include "data/live_ops/EventProgress.h"

// The player's run in the current live event.
struct LiveEventData : EventProgress {
  bool playBefore = false;
  int livesLeft = 0;
  int currentElo = 0;
  std::shared_ptr<SaveableRegistry> eventReward;  // to be claimed

  void RestartEvent(int totalLives);
  DESCRIBED(LiveEventData)
};
