#include "rules/map/MapManager.h"

#include "core/Blackboard.h"
#include "core/scenes/SceneTransition.h"
#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "data/storage/SaveGameManager.h"
#include "engine/base/log.h"
#include "engine/render/cloud_view.h"
#include "engine/render/collider.h"
#include "engine/render/floor_marks.h"
#include "engine/render/scenery_view.h"
#include "engine/world/tween.h"
#include "engine/world/world.h"
#include "rules/city/view/CameraBehaviour.h"
#include "rules/matches/definitions/CampaignMatch.h"

DESCRIBE(MapManager) {
  type.Base<Component>();
  FIELDS(scenery, missionModel);
}

namespace {
constexpr float OVERVIEW = 0.62f;            // of the camera's zoom
constexpr float TOWARDS_THE_REGION = 0.68f;  // that a place is seen with what lies around it
constexpr double LONGEST_SHOW = 12;          // seconds

// Clouds over a path, from its middle.
constexpr float CLOUD_SCALE = 2.6f, CLOUD_HEIGHT = 6;
constexpr vec2 CLOUDS[] = {{-14, -11}, {-4, -12}, {8, -11},  {18, -10}, {-15, -1}, {-6, 0},
                           {5, -1},    {16, 1},   {-14, 10}, {-2, 11},  {9, 10},   {19, 11}};
}  // namespace

void MapManager::OnCreate() { Instance = this; }
void MapManager::OnDestroy() {
  if (Instance.GetEvenIfEnded() == this) Instance = nullptr;
}

std::optional<vec3> MapManager::PlaceOf(const MissionPath& path, const std::string& name) const {
  auto land = Scenery::Load(scenery);
  return land ? land->Place(MapPlan::PlaceOf(path, name)) : std::nullopt;
}

Object& MapManager::Stand(const std::string& name, vec3 at) {
  Object& made = World::Get().Create(name, object);
  made.SetPosition(at);
  return made;
}

void MapManager::Initialize() {
  GameData& game = *CurrentGame::gameData;
  opened_ = MapProgressRules::UnlockNewPath(game);
  MapProgressRules::RepairGaps(game.progress);
  MapProgressRules::NoteNextMission(game);
  plan_ = MapPlan::Of(game.progress);
  StandMissions();
  StandCaravan();
  CoverLockedPaths();
  if (CameraBehaviour* camera = CameraBehaviour::Instance) camera->Initialize(vec3(0));
  LookAtNextMission(0);
  StartRoutine(ShowNews());
}

bool MapManager::IsOpening(const std::string& path) const {
  return !IsIdle() && !opened_.empty() && opened_.back()->Id() == path;
}

void MapManager::ExitScene() {
  if (CameraBehaviour* camera = CameraBehaviour::Instance)
    Blackboard::Instance()->mapCamPos = camera->object->Position();
  StopRoutines();
}

void MapManager::StandMissions() {
  auto land = Scenery::Load(scenery);
  if (!land) return;
  for (const MapPlan::Mission& planned : plan_.missions) {
    auto at = land->Place(planned.place);
    if (!at) {
      Log::Error("[ERROR] The map has no place for {0}", planned.place);
      continue;
    }
    Object& made = Stand(planned.match->name, *at);
    made.SetLocalEuler({0, 180, 0});
    auto& mission = made.Add<CampaignMapMission>();
    mission.mission = planned.match;
    mission.pathId = planned.path->Id();
    mission.place = planned.place;
    mission.isAvailable = planned.isAvailable;
    mission.isBoss = planned.isBoss;
    mission.stars = planned.stars;
    mission.GlobalMissionIndex = planned.match->totalMissionIndex;
    auto& collider = made.Add<SphereCollider>();
    collider.radius = planned.isBoss ? 3.4f : 1.3f;
    collider.middle = {0, 0.8f, 0};
    made.Add<ModelView>().model = missionModel;
    mission.Refresh();
    missions_.push_back(mission);
    if (&planned != plan_.Next() || planned.isBoss) continue;
    ring_ = Stand("Ring", *at + vec3(0, 0.05f, 0)).Add<FloorRing>();
    ring_->colour = "reach+1";
    ring_->radius = 2.7f;
  }
}

void MapManager::StandCaravan() {
  if (!plan_.locked || plan_.open.empty()) return;
  if (auto at = PlaceOf(*plan_.open.back(), "caravan")) caravan_ = Stand("Caravan", *at);
}

// All land but that of the open paths, also where there are no missions yet. What opens on this visit is covered, too:
// its clouds part before the player's eyes.
void MapManager::CoverLockedPaths() {
  auto isOpen = [&](const std::string& id) {
    return std::any_of(plan_.open.begin(), plan_.open.end(), [&](auto* path) { return path->Id() == id; });
  };
  for (const MissionPath* path : MissionPath::All())
    if (auto entrance = PlaceOf(*path, "mission 0"); entrance && !isOpen(path->Id()))
      locked_.emplace_back(path, Stand(path->Id(), *entrance));
  auto land = Scenery::Load(scenery);
  if (!land) return;
  for (int i = 0; auto middle = land->Place(MissionPath::IdOf(i) + "/middle"); ++i) {
    std::string id = MissionPath::IdOf(i);
    if (isOpen(id) && !IsOpening(id)) continue;
    for (vec2 at : CLOUDS) {
      Object& cloud = Stand("Cloud", {middle->x + at.x, CLOUD_HEIGHT, middle->z + at.y});
      cloud.SetLocalScale(vec3(CLOUD_SCALE));
      cloud.SetLocalEuler({0, at.x * 17 + at.y * 31, 0});
      clouds_[id].push_back(cloud.Add<CloudView>());
    }
  }
}

void MapManager::LookAtNextMission(float flight) {
  CameraBehaviour* camera = CameraBehaviour::Instance;
  if (!camera) return;
  const MapPlan::Mission* seen = plan_.Next() ? plan_.Next() : plan_.LastPlayed();
  if (!seen) return;
  auto middle = PlaceOf(*seen->path, "middle");
  CampaignMapMission* mission = FindMission(seen->match->name);
  if (mission && middle)
    camera->GoTo(glm::mix(mission->object->Position(), *middle, TOWARDS_THE_REGION), OVERVIEW, flight > 0, flight);
}

CampaignMapMission* MapManager::FindMission(const std::string& mission) const {
  for (auto& standing : missions_)
    if (standing && standing->mission->name == mission) return standing;
  return nullptr;
}

CampaignMapMission* MapManager::LastCampaignMission() const {
  const MapPlan::Mission* next = plan_.Next();
  if (!next && !plan_.locked) next = plan_.LastPlayed();
  return next ? FindMission(next->match->name) : nullptr;
}

void MapManager::GoOnTo(MapProgress progress) {
  progress_ = progress;
  Log::Info("CURRENT PROGRESS IN MAP: {0}", EnumName(progress));
  OnMapProgressChange.Raise(progress);
}

Routine MapManager::ShowNews() {
  co_await Until([] { return !World::Get().Find<SceneTransition>(); }, LONGEST_SHOW);
  GoOnTo(MapProgress::UNLOCK_NEW_PATH);
  co_await ShowOpenedPaths();
  GoOnTo(MapProgress::MAP_INI_FINISHED);
}

Routine MapManager::ShowOpenedPaths() {
  constexpr float FLIGHT = 1, PARTING = 3;
  if (opened_.empty()) co_return;
  const MissionPath& path = *opened_.back();
  auto middle = PlaceOf(path, "middle");
  if (CameraBehaviour* camera = CameraBehaviour::Instance; camera && middle)
    camera->GoTo(*middle, OVERVIEW, true, FLIGHT);
  co_await Seconds(FLIGHT);
  for (auto& cloud : clouds_[path.Id()]) {
    if (!cloud) continue;
    CloudView* view = cloud;
    Tweens::To(
        *view, [view] { return view->opacity; }, [view](float opacity) { view->opacity = opacity; }, 0, PARTING)
        .OnComplete([view] { view->object->Destroy(); });
    vec3 aside = view->object->Position() - *middle;
    Tweens::Move(*view->object, view->object->Position() + vec3(aside.x, 2, aside.z) * 0.5f, PARTING);
  }
  co_await Seconds(PARTING);
  LookAtNextMission(FLIGHT);
  co_await Seconds(FLIGHT);
}
