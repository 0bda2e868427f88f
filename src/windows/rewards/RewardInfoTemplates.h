#pragma once
#include "windows/rewards/ChestRewardInfo.h"

// The cards of a layout, one for each kind of reward; made from tags/RewardInfos.xml.
class RewardInfoTemplates : public Component {
 public:
  DESCRIBED_CLASS(RewardInfoTemplates)
  ChestRewardInfo& Make(const RewardSO& kind, Object* parent) const;

 private:
  ChestRewardInfo* For(const RewardSO& kind) const;
  Ref<ChestRewardInfo> resourceRewardInfo, orbRewardInfo, equipableRewardInfo, statueRewardInfo, consumableRewardInfo,
      tintRewardInfo;
};
