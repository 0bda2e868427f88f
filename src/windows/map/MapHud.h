#pragma once
#include "windows/city/ResourceHud.h"

class AbstractMissionButton;
class Bar;
class MapMission;
class MissionPath;
enum class MapProgress : int;

// The screen over the map: signs over its places, the way back and the way on.
class MapHud : public ResourceHud {
 public:
  static inline Ref<MapHud> Instance;
  float timeToFocusOnNextMission = 0.4f;
  DESCRIBED_CLASS(MapHud)

  void Init(const UserInfo& user) override;

 protected:
  void OnCreate() override;

 private:
  void HandleOnMissionButtonClicked(MapMission& mission);
  void HandleOnMapProgressChange(MapProgress progress);
  void OnCityTouch(Object&);
  void GoToLastMissionButton_OnClickEvent(Object&);
  void ShowSigns();
  void ShowWayOn();
  void ShowRoad(const MissionPath& path);
  Object& AddSign(const char* layout);

  Ref<VeltrinButton> cityBtn, goToLastMissionButton;
  Ref<Text> roadName, nextName, nextNumber;
  Ref<Bar> roadStars;
  std::vector<Ref<Object>> signs_;
};

// Lays the HUD over the map of its scene.
class WorldMapHudFactory : public Component {
 public:
  static constexpr const char* k_prefabName = "MapHud";
  DESCRIBED_CLASS(WorldMapHudFactory)

 protected:
  void OnCreate() override;
};
