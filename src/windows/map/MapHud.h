#pragma once
#include "data/enums/MatchTypes.h"
#include "windows/city/ResourceHud.h"

class Bar;
class ChallengeProgressUI;
class MapBossInfo;
class MapManager;
class MapMission;
class MapNotifications;
class MissionPath;
enum class MapProgress : int;

// The screen over the map: signs over its places, the way back and the way on.
class MapHud : public ResourceHud {
 public:
  static inline Ref<MapHud> Instance;
  float timeToFocusOnNextMission = 0.4f;
  DESCRIBED_CLASS(MapHud)

  void Init(const UserInfo& user) override;

  // How matches of a kind are shown on the map. Rooms that stand theirs there (MapManager::OnStanding) say it here.
  struct Kind {
    std::string sign;                       // a layout with an AbstractMissionButton
    std::function<void(MapMission&)> open;  // by a tap
  };
  static std::map<MatchTypes, Kind>& Kinds();

 protected:
  void OnCreate() override;
  void OnFrame() override;

 private:
  struct Sign {
    std::string layout;
    Ref<Object> place, object;
    bool isWanted = true;
  };
  void HandleOnMissionButtonClicked(MapMission& mission);
  void HandleOnMapProgressChange(MapProgress progress);
  void OnCityTouch(Object&);
  void GoToLastMissionButton_OnClickEvent(Object&);
  void ShowChests();
  void ShowSigns();
  void ShowWayOn();
  void ShowRoad(const MissionPath& path);
  const MissionPath* RoadInSight() const;
  void ShowChallengeProgress();
  void SendStars(MapManager& map);
  void SendHelmets(MapManager& map, MapProgress progress);
  void ShowBossDialog(MapBossInfo& boss);
  Object& SignLayer() const;
  Object& SignOver(Object& place, const std::string& layout);

  Ref<VeltrinButton> cityBtn, goToLastMissionButton;
  Ref<Text> roadName, nextName, nextNumber;
  Ref<Bar> roadStars;
  Ref<MapNotifications> notifications;
  Ref<ChallengeProgressUI> progressOfNormalCombats, progressOfHardCombats;
  std::vector<Sign> signs_;
  const MissionPath* seenRoad_ = nullptr;
};

// Lays the HUD over the map of its scene.
class WorldMapHudFactory : public Component {
 public:
  static constexpr const char* k_prefabName = "MapHud";
  DESCRIBED_CLASS(WorldMapHudFactory)

 protected:
  void OnCreate() override;
};
