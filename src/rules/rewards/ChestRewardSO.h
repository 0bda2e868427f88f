#pragma once
#include "data/items/ChestReward.h"
#include "engine/files/assets.h"

// What a chest holds, as a designer writes it, below "Chests/". ChestRewardGenerator opens it.
class ChestRewardSO : public DataAsset {
 public:
  ChestReward::ChestRewardInfo chestReward;
  const ChestReward::ChestRewardInfo& GetChestReward() const { return chestReward; }
  DESCRIBED_CLASS(ChestRewardSO)
};
