#pragma once
#include "rules/rewards/RewardCollectionMonobehavior.h"
#include "rules/rewards/TintReward.h"

// Stands for one tint out of several; how many of it, and their rarity, are those of its own line.
class TintRewardCollectionMonobehavior : public RewardCollectionMonobehavior {
 public:
  std::vector<AssetRef<TintReward>> m_tints;
  Drawn InitRandomReward(int, Rarity) const override { return GetRandomRewardCollectionMonobehaviour(); }
  Drawn GetRandomRewardCollectionMonobehaviour() const;
  DESCRIBED_CLASS(TintRewardCollectionMonobehavior)
};
