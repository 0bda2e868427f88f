#pragma once
#include "rules/rewards/RewardsRegistry.h"

// Rewards that wait in the saved game, and how they are received: once and for good. Killed at any moment, the game
// comes back with a bundle either still waiting or given, never both and never neither.
class RewardsManager {
 public:
  using Bundle = std::shared_ptr<RewardsRegistry>;

  // The oldest, to look at and to claim; none when nothing waits.
  static Bundle GetFirstPendingReward(bool isAGift = false);
  static Bundle GetPendingReward(const std::string& id, bool isAGift = false);
  static int CountPendingRewards(bool isAGift = false);
  // It waited once, and does no more: it was claimed, or put together with others.
  static bool IsGone(const RewardsRegistry& rewards);

  // Gives what there is room for, with force also parts of lines, and saves. The rest waits on in the saved game. False
  // when the bundle had been claimed before: nothing is given then.
  static bool Claim(RewardsRegistry& rewards, const std::string& context, bool force, Object* source = nullptr);
  // The same without asking for a save: for whoever grants as part of a greater change.
  static bool Give(RewardsRegistry& rewards, const std::string& context, bool force, Object* source = nullptr);
};
