#pragma once
#include "rules/rewards/daily/DailyRewardManager.h"

class Slot;

// A prize that can be seen before it is won: what it is, how many, how rare. A touch says it in words.
struct PrizeSlot {
  static void Show(Slot& slot, const DailyRewardManager::RewardInfo& prize);
};
