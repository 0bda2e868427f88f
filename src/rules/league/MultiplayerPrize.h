#pragma once
#include "data/enums/ResourceTypes.h"
#include "engine/standard.h"

class RewardsRegistry;

// What one step of a season's points is worth.
struct MultiplayerPrize {
  int m_goldTokens = 0;
  int m_silverTokens = 0;
  int m_woodTokens = 0;
  int m_hardCoins = 0;

  // What there is of it, with how much, in one order.
  std::vector<ResourceTypes> GetResourceTypes() const;
  std::vector<int> GetAmounts() const;
  bool IsEmpty() const { return GetAmounts().empty(); }
  // Puts it among the presents that wait in the saved game, which the caller saves.
  std::shared_ptr<RewardsRegistry> AwardPrize() const;
  DESCRIBED(MultiplayerPrize)
};
