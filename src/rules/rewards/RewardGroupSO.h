#pragma once
#include "rules/rewards/RewardSO.h"

// Kinds of rewards of which one is given.
class RewardGroupSO : public DataAsset {
 public:
  std::vector<AssetRef<RewardSO>> rewards;
  RewardSO* GetRandom() const;  // none of an empty group
  DESCRIBED_CLASS(RewardGroupSO)
};

// So many of one kind out of a group.
struct RewardGroupCollection {
  AssetRef<RewardGroupSO> types;
  int quantity = 0;
  DESCRIBED(RewardGroupCollection)
};
