#pragma once
#include "data/matches/MatchSnapshot.h"
#include "engine/ui/rows.h"
#include "windows/common/prices/QevResourceIconPair.h"

// What a mission brings for its first win, or that it has been taken.
class RewardsModuleWorldMapMission : public Component {
 public:
  std::shared_ptr<::MatchSnapshot> MatchSnapshot;
  DESCRIBED_CLASS(RewardsModuleWorldMapMission)
  void ConfigureRewards(const BaseMatch& mission, MatchDifficulties difficulty, std::shared_ptr<::MatchSnapshot> match);
  void CleanRewards() { rewards.Clear(); }

 private:
  RowList<QevResourceIconPair> rewards;
  Ref<Object> claimed;
  Ref<Text> rewardsMsg;
};
