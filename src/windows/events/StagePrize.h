#pragma once
#include "data/items/ChestReward.h"
#include "engine/world/component.h"

class Object;

// What a stage of an event gives besides its fight: the best thing of it stands for all.
class StagePrize : public Component {
 public:
  DESCRIBED_CLASS(StagePrize)
  void Initialize(const ChestReward::ChestRewardInfo& reward, bool isEarned);

 private:
  Ref<Object> m_earnedCheck;
};
