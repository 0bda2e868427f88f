#pragma once
#include "data/enums/Rarity.h"
#include "engine/files/assets.h"

class RewardSO;

// One reward line: so many of one kind of reward.
struct RewardCollection {
  AssetRef<RewardSO> rewardType;       // left out of saved lines, whose key carries it
  std::shared_ptr<RewardSO> madeType;  // a kind made while the game runs lives as long as its lines
  int quantity = 0;
  Rarity rarity = Rarity::R1;
  bool alreadyClaimed = false;

  bool IsAlreadyClaimed() const { return alreadyClaimed; }
  DESCRIBED(RewardCollection)
};

// For places that store lines as one value.
struct FixedRewardArray {
  std::vector<RewardCollection> array;
  DESCRIBED(FixedRewardArray)
};
