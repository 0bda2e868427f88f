#pragma once
#include "windows/rewards/ChestRewardInfo.h"

// Turns the card of a reward over as it rises from its chest. It stands on the card's place in the layout.
class MultiChestsRewardInfo : public Component {
 public:
  DESCRIBED_CLASS(MultiChestsRewardInfo)
  void FlipAnimation(ChestRewardInfo& card);
};
