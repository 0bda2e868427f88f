#pragma once
#include "engine/ui/rows.h"
#include "rules/map/MapMission.h"
#include "rules/map/MissionPath.h"
#include "windows/common/VeltrinButton.h"

class Image;
class Text;

// The sign over a place of the map. A press on it is a tap on the place.
class AbstractMissionButton : public Component {
 public:
  Ref<MapMission> mapMission;
  DESCRIBED_CLASS(AbstractMissionButton)
  virtual void Setup(MapMission& mission);

 protected:
  void OnCreate() override;
};

// Says what it takes to get to a path that lies under clouds; one hangs on it, one stands where the road to it ends.
class CaravanUpgradeButton : public Component {
 public:
  void Setup(const MissionPath& path, const Object& place);
  DESCRIBED_CLASS(CaravanUpgradeButton)

 protected:
  void OnCreate() override;

 private:
  int distance_ = 0;  // that the caravan must go
  Ref<Text> reach;
};

// Stands where the last road ends, until there are more.
class NewLevelsComingSoonButton : public Component {
 public:
  DESCRIBED_CLASS(NewLevelsComingSoonButton)

 protected:
  void OnCreate() override;
};

// A mission's number with the stars that it brought, or a lock.
class CampaignMissionButton : public AbstractMissionButton {
 public:
  void Setup(MapMission& mission) override;
  DESCRIBED_CLASS(CampaignMissionButton)

 private:
  Ref<Text> levelTxt;
  Ref<Image> lockImg, specialIcon;
  Ref<Rows> stars;
};

// The mission to play next, with its name.
class NextMissionButton : public AbstractMissionButton {
 public:
  void Setup(MapMission& mission) override;
  DESCRIBED_CLASS(NextMissionButton)

 private:
  Ref<Text> levelTxt, missionName;
  Ref<Image> specialIcon;
};

// A challenge: how hard, how strong, and how long it stays.
class RandomMissionButton : public AbstractMissionButton {
 public:
  void Setup(MapMission& mission) override;
  DESCRIBED_CLASS(RandomMissionButton)

 protected:
  void OnEnable() override;

 private:
  void RefreshTime();
  Ref<Text> power, timeLeftLabel;
  Ref<Image> difficultyIcon;
  Ref<Object> timeLeft;
};
