#pragma once
#include "windows/common/QevWindow.h"
#include "windows/events/EventPicture.h"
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
  Ref<EventPicture> eventBackground;
  Ref<Image> shield;
  Ref<Text> mode, number, power, rewardsTitle;
  Ref<RewardsModuleWorldMapMission> rewards;
  Ref<GuaranteeRewardsModule> guaranteeRewards;
  Ref<CounterCombatWindowModule> counters;
};
