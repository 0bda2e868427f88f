#pragma once
#include "data/matches/MatchResult.h"
#include "rules/rewards/RewardsRegistry.h"

class BaseMatch;

// What matches give: fixed rewards at once, and a chest that is opened afterwards.
class MatchRewards {
 public:
  using Bundle = std::shared_ptr<RewardsRegistry>;
  // Part of the one save that a match ends with. What has no room waits in the saved game, and so does the chest, until
  // it is claimed.
  static void Give(MatchResult& result, const BaseMatch& definition, bool won);

  static Bundle LoadAllFixedRewards(const MatchSnapshot& match);
  // As they were given: lines that are not claimed are still waiting.
  static Bundle GetLoadedFixedRewards(MatchResult& result);
  static Bundle GetLoadedRandomRewards(MatchResult& result);  // the chest's; to be claimed with RewardsManager
};
