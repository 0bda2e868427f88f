#pragma once
#include "engine/ui/rows.h"
#include "rules/rewards/daily/DailyRewardManager.h"

class Object;
class Text;

// One thing that a stage of an event gives besides its fight.
class StagePrize : public Component {
 public:
  DESCRIBED_CLASS(StagePrize)
  void Initialize(const DailyRewardManager::RewardInfo& info, bool isEarned);

 private:
  Ref<Object> m_earnedCheck;
};

// All that a stage gives, with the number of its fight.
class StagePrizes : public Component {
 public:
  DESCRIBED_CLASS(StagePrizes)
  void Initialize(int stage, const DailyRewardManager::Recipe& reward, bool isEarned);

 private:
  Ref<Text> fight;
  RowList<StagePrize> things;
};
