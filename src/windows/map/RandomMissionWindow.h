#pragma once
#include "windows/map/MissionInfoWindow.h"

class Image;
class Text;

// A challenge of the map: its difficulty is its own, and it goes away.
class RandomMissionWindow : public MissionInfoWindow {
 public:
  bool Setup(MapMission& mission) override;
  void Open() override;
  DESCRIBED_CLASS(RandomMissionWindow)

 protected:
  std::shared_ptr<::MatchSnapshot> GenerateMatchSnapshot(MatchDifficulties difficulty) override;

 private:
  void ShowDifficulty(MatchDifficulties level);
  void RefreshTime();
  Ref<Text> power, difficulty, timeLeft;
  Ref<Image> difficultyIcon;
};
