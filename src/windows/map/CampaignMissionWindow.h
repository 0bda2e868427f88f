#pragma once
#include "windows/map/MissionInfoWindow.h"

class CampaignMatch;
class Image;
class SurfaceButton;
class Text;

// One of a mission's three difficulties: won, open, or waiting for the one before.
class MissionWindowDifficulty : public Component {
 public:
  void Initialize(const CampaignMatch& match, MatchDifficulties level, bool isChosen);
  DESCRIBED_CLASS(MissionWindowDifficulty)

 private:
  Ref<Image> badge, state;
  Ref<Text> difficulty, power;
  Ref<Object> won;
};

// A mission of the campaign.
class CampaignMissionWindow : public MissionInfoWindow {
 public:
  bool Setup(MapMission& mission) override;
  void ChangeDifficultyAndRegenerateSnapshot(MatchDifficulties difficulty) override;
  DESCRIBED_CLASS(CampaignMissionWindow)

 protected:
  void OnCreate() override;
  std::shared_ptr<::MatchSnapshot> GenerateMatchSnapshot(MatchDifficulties difficulty) override;

 private:
  CampaignMatch& Match() const;
  RowList<MissionWindowDifficulty> difficultyButtons;
  Ref<Rows> stars;
  Ref<Text> hint;
  Ref<Image> flagImage;
};
