#pragma once
#include "windows/map/MissionButtons.h"

// The sign over the live event on the map: its name with the time until it begins or ends, or that a reward waits.
class SinglePlayerEventMissionButton : public AbstractMissionButton {
 public:
  void Setup(MapMission& mission) override;
  DESCRIBED_CLASS(SinglePlayerEventMissionButton)

 protected:
  void OnEnable() override;

 private:
  void RefreshTime();
  Ref<Image> icon;
  Ref<Text> title, timeLeftLabel;
  Ref<Object> time;
};
