#pragma once
#include "data/items/ChestReward.h"
#include "engine/files/assets.h"

// What whoever comes every day is given, a recipe a day.
class DailyRewardSO : public DataAsset {
 public:
  using Recipe = ChestReward::ChestRewardInfo;
  std::vector<Recipe> m_dailyRewards;
  const Recipe& GetReward(int index) const;  // the last one beyond the end
  int GetNumberOfRewards() const { return int(m_dailyRewards.size()); }
  DESCRIBED_CLASS(DailyRewardSO)
};
