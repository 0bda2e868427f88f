#pragma once
#include "data/enums/MatchDifficulties.h"
#include "rules/map/MapMission.h"
#include "windows/common/QevWindow.h"
#include "windows/map/CounterCombatWindowModule.h"
#include "windows/rewards/RewardsModuleWorldMapMission.h"

class Bar;

// What a place of the map asks for and brings, and the way into its arena.
class MissionInfoWindow : public QevWindow {
 public:
  std::shared_ptr<::MatchSnapshot> MatchSnapshot;  // that the fight will be played from
  DESCRIBED_CLASS(MissionInfoWindow)

  virtual bool Setup(MapMission& mission);  // before it opens
  virtual void ChangeDifficultyAndRegenerateSnapshot(MatchDifficulties difficulty);
  void Close(bool withAnimation) override;
  static void PlayAttack();                                  // it rings out while the scene changes
  static const char* BadgeOf(MatchDifficulties difficulty);  // an icon

 protected:
  void OnCreate() override;
  void OnEnable() override;
  virtual std::shared_ptr<::MatchSnapshot> GenerateMatchSnapshot(MatchDifficulties difficulty) = 0;
  // The player's team beside the power that is advised.
  void ShowAdvice(int advisedPower);

  Ref<MapMission> selectedMission;
  MatchDifficulties selectedDifficulty = MatchDifficulties::NONE;
  Ref<VeltrinButton> costButton, exploreBtn;
  Ref<Text> advice;
  Ref<Bar> adviceBar;
  Ref<RewardsModuleWorldMapMission> rewards;
  Ref<CounterCombatWindowModule> counters;

 private:
  void GoToCombat();
  void OnExploreTouch(Object&);
  void LeaveFor(Event<std::shared_ptr<::MatchSnapshot>>& wish);
  int advisedPower_ = 0;
};
