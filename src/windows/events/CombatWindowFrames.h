#pragma once
#include "data/matches/MatchSnapshot.h"
#include "rules/events/LiveEventRun.h"
#include "windows/map/CounterCombatWindowModule.h"
#include "windows/rewards/GuaranteeRewardsModule.h"
#include "windows/rewards/RewardsModuleWorldMapMission.h"

// What one stage of the live event brings, and with whom it may be fought.
class CombatmWindowFrame : public Component {
 public:
  DESCRIBED_CLASS(CombatmWindowFrame)
  void Initialize(int stage, const std::shared_ptr<MatchSnapshot>& snapshot);

 private:
  Ref<RewardsModuleWorldMapMission> rewards;
  Ref<GuaranteeRewardsModule> guaranteeRewards;
  Ref<CounterCombatWindowModule> counters;
};

// Of a way of several stages: what those that are won have brought for certain, and what all of them do.
class ChainedCombatWindowFrame : public Component {
 public:
  DESCRIBED_CLASS(ChainedCombatWindowFrame)
  void Initialize(LiveEventRun::Mode mode);

 private:
  Ref<GuaranteeRewardsModule> currentGuarantee, finalGuarantee;
};
