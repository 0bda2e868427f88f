#include "windows/map/MapHud.h"

#include "core/scenes/SceneSignals.h"
#include "core/sound/SoundManager.h"
#include "engine/base/log.h"
#include "engine/ui/follow.h"
#include "rules/city/view/CameraBehaviour.h"
#include "rules/map/MapManager.h"
#include "rules/matches/definitions/CampaignMatch.h"
#include "windows/common/popups/ErrorMessageManager.h"
#include "windows/map/CampaignMissionWindow.h"
#include "windows/map/MissionButtons.h"

DESCRIBE(MapHud) {
  type.Base<ResourceHud>();
  FIELDS(timeToFocusOnNextMission, cityBtn, goToLastMissionButton, roadName, nextName, nextNumber, roadStars);
}
DESCRIBE(WorldMapHudFactory) { type.Base<Component>(); }

void WorldMapHudFactory::OnCreate() {
  Object* layout = Assets::Template(std::string("layouts/") + k_prefabName);
  if (!layout) return Log::Error("Prefab not found: {0}", k_prefabName);
  Object& hud = World::Get().Instantiate(*layout);
  hud.name = k_prefabName;
  World::Get().PutOnScreenClock(hud);
}

void MapHud::OnCreate() {
  Instance = this;
  ResourceHud::OnCreate();
  cityBtn->OnClickEvent.Add(this, &MapHud::OnCityTouch);
  goToLastMissionButton->OnClickEvent.Add(this, &MapHud::GoToLastMissionButton_OnClickEvent);
  MapMission::OnTapped.Add(this, &MapHud::HandleOnMissionButtonClicked);
}

void MapHud::Init(const UserInfo& user) {
  ResourceHud::Init(user);
  if (!MapManager::Instance) return;
  MapManager::Instance->OnMapProgressChange.Add(this, &MapHud::HandleOnMapProgressChange);
  ShowSigns();
  ShowWayOn();
}

Object& MapHud::AddSign(const char* layout) {
  Object& sign = World::Get().Instantiate(*Assets::Template(std::string("layouts/") + layout),
                                          GetHudLayerGroup(CanvasLayer::FLOATING_BACK)->object);
  signs_.emplace_back(sign);
  return sign;
}

void MapHud::ShowSigns() {
  for (auto& sign : signs_)
    if (sign) sign->Destroy();
  signs_.clear();
  MapManager& map = *MapManager::Instance;
  CampaignMapMission* next = map.Plan().Next() ? map.LastCampaignMission() : nullptr;
  for (auto& mission : map.CampaignMissions()) {
    Object& sign = AddSign(mission.Get() == next ? "NextMissionSign" : "MissionSign");
    sign.Get<AbstractMissionButton>()->Setup(*mission);
    sign.SetActive(!map.IsOpening(mission->pathId));
  }
  for (auto& [path, place] : map.LockedPaths()) AddSign("PathSign").Get<PathSign>()->Setup(*path, *place);
}

// Missions that lay under clouds.
void MapHud::HandleOnMapProgressChange(MapProgress progress) {
  if (progress != MapProgress::MAP_INI_FINISHED) return;
  for (auto& sign : signs_)
    if (sign) sign->SetActive(true);
}

// The road of the next mission, and the button that leads there.
void MapHud::ShowWayOn() {
  MapManager& map = *MapManager::Instance;
  const MapPlan& plan = map.Plan();
  const MapPlan::Mission* next = plan.Next();
  if (!plan.open.empty()) ShowRoad(next ? *next->path : *plan.open.back());
  if (next) {
    nextName->text = Words::Key(next->match->missionTitleKey);
    nextNumber->text = Words::Key("MISSION_NUMBER", {std::to_string(next->match->totalMissionIndex + 1)});
  } else if (plan.locked) {
    nextName->text = Words::Key(plan.locked->nameKey);
    nextNumber->text = Words::Key("ROAD_NEEDS_CARAVAN", {std::to_string(plan.locked->availableAtCaravanDistance)});
  }
  goToLastMissionButton->object->SetActive(next || plan.locked);
}

void MapHud::ShowRoad(const MissionPath& path) {
  int won = 0, all = 0;
  for (const MapPlan::Mission& mission : MapManager::Instance->Plan().missions)
    if (mission.path == &path) won += mission.stars, all += 3;
  roadName->text =
      Words::Key("ROAD_TITLE", {std::to_string(path.availableAtCaravanDistance + 1), Words::Key(path.nameKey).Get()});
  roadStars->text = std::to_string(won) + " / " + std::to_string(all);
  roadStars->value = all ? float(won) / float(all) : 0;
}

void MapHud::HandleOnMissionButtonClicked(MapMission& mission) {
  if (QevWindow::GetOpenedWindows() > 0) return;
  BaseMatch* match = mission.GetMission();
  if (!match) return;
  if (match->type == MatchTypes::CAMPAIGN) {
    if (!static_cast<CampaignMapMission&>(mission).isAvailable)
      return ErrorMessageManager::Instance().ShowError(Words::Key("MISSION_LOCKED_ERROR").Get());
    auto& window = QevWindow::Of<CampaignMissionWindow>();
    if (window.Setup(mission)) window.Open();
    return;
  }
  Log::Error("[ERROR] No case defined for mission of type: {0}", EnumName(match->type));
}

void MapHud::OnCityTouch(Object&) { SceneSignals::WantsHome.Raise(); }

void MapHud::GoToLastMissionButton_OnClickEvent(Object&) {
  MapManager* map = MapManager::Instance;
  if (!map) return;
  CampaignMapMission* mission = map->LastCampaignMission();
  Object* target = mission ? mission->object : map->CaravanPlace();
  CameraBehaviour* camera = CameraBehaviour::Instance;
  if (!target || !camera) return;
  Tweens::Kill(*target, true);
  Tweens::PunchScale(*target, target->LocalScale() * 0.2f, 0.3f, 1, 1)
      .Delay(timeToFocusOnNextMission * 0.9f)
      .OnStart([] {
        SoundManager::Instance()->Play2DSound(AssetRef<SoundClip>(std::string("sounds/slide")),
                                              SoundMangerAudiomixers::UI);
      });
  camera->GoTo(target->Position(), 0.35f, true, timeToFocusOnNextMission);
}
