#pragma once
#include "windows/common/QevWindow.h"
#include "windows/map/CounterCombatWindowModule.h"
#include "windows/rewards/GuaranteeRewardsModule.h"
#include "windows/rewards/RewardsModuleWorldMapMission.h"

// One stage of an event: against whom, with whom, and what it brings.
class StageInfoWindow : public QevWindow {
 public:
  DESCRIBED_CLASS(StageInfoWindow)
  void Open(int stage);
  using QevWindow::Open;

 private:
  Ref<Image> shield;
  Ref<Text> mode, power, rewardsTitle;
  Ref<RewardsModuleWorldMapMission> rewards;
  Ref<GuaranteeRewardsModule> guaranteeRewards;
  Ref<CounterCombatWindowModule> counters;
};
