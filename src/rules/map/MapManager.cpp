/*
 * Builds the map anew for a visit. Update first brings the saved game up to date and leaves two
 * results that the rest works from: plan_, what is on the map now, and news_, what has changed
 * since the last visit. The Stand methods then create the objects, but show what is new in its old
 * state or hidden, so that the show started at the end of Initialize can reveal it. Stars and
 * camera position outlast the scene in the Blackboard.
 */
#include "rules/map/MapManager.h"

#include "core/Blackboard.h"
#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "data/storage/SaveSoon.h"
#include "engine/base/log.h"
#include "engine/render/cloud_view.h"
#include "engine/render/collider.h"
#include "engine/render/floor_marks.h"
#include "engine/render/scenery_view.h"
#include "engine/world/world.h"
#include "rules/city/view/CameraBehaviour.h"
#include "rules/map/MapSettings.h"
#include "rules/matches/definitions/CampaignMatch.h"

DESCRIBE(MapManager) {
  type.Base<Component>();
  FIELDS(missionModel, challengeModel);
}

Event<MapManager&> MapManager::OnStanding;

namespace {
constexpr float OVERVIEW = 0.7f;             // of the camera's zoom
constexpr float TOWARDS_THE_REGION = 0.68f;  // that a place is seen with what lies around it
constexpr float UP_TO_THE_BOSS = 1;          // whose head would be behind the counters
constexpr float UP_BESIDE = 3;               // where the road's name and more counters are
constexpr float BESIDE_THE_MIDDLE = 5;
constexpr vec3 ON_THE_DAIS{0, 0.6f, 0};
constexpr float BOSS_SCALE = 2.2f;

// Clouds over a path, from its middle.
constexpr float CLOUD_SCALE = 2.6f, CLOUD_HEIGHT = 6;
// Offsets along x and z in three rows of four, which together cover the land of one path.
constexpr vec2 CLOUDS[] = {{-14, -11}, {-4, -12}, {8, -11},  {18, -10}, {-15, -1}, {-6, 0},
                           {5, -1},    {16, 1},   {-14, 10}, {-2, 11},  {9, 10},   {19, 11}};

template <class T>
T& AddWithCollider(Object& object, float radius) {
  T& made = object.Add<T>();
  auto& collider = object.Add<SphereCollider>();
  collider.radius = radius;
  collider.middle = {0, 0.8f, 0};
  return made;
}
}  // namespace

void MapManager::OnCreate() { Instance = this; }

// Empty when the scenery can't be loaded as well as when it has no such place; callers then leave
// the object out.
std::optional<vec3> MapManager::PlaceOf(const std::string& pathId, const std::string& name) const {
  auto land = Scenery::Load(MapSettings::Get().scenery);
  return land ? land->Place(pathId + "/" + name) : std::nullopt;
}

Object& MapManager::Stand(const std::string& name, vec3 at) {
  Object& made = World::Get().Create(name, object);
  made.SetPosition(at);
  return made;
}

void MapManager::Initialize() {
  // Has to come first: the Stand methods read plan_ and news_.
  Update();
  StandMissions();
  StandChallenges();
  StandChests();
  StandCaravan();
  CoverLockedPaths();
  // Raised when all objects stand, but before the camera is placed and the show runs.
  OnStanding.Raise(*this);
  vec3 lastSeen = Blackboard::Instance()->mapCamPos;
  if (CameraBehaviour* camera = CameraBehaviour::Instance) camera->Initialize(lastSeen);
  // A camera position of zero means that none has been kept yet, so the view is chosen from the
  // missions, which must stand by now.
  if (lastSeen == vec3(0)) LookAtNextMission();
  if (const auto& won = news_.challenges.won)
    if (auto at = PlaceOf(won->pathTransformId, won->cityTransformId)) show_.Fly(*at, MapShow::NEAR_ZOOM, 0);
  StartRoutine(show_.Run());
}

void MapManager::Update() {
  GameData& game = *CurrentGame::gameData;
  DateTime now = CurrentGame::ServerTime();
  news_ = {};
  // A path is opened before challenges and chests are renewed, so that its places can be used on
  // this same visit. The plan is made last, from the result.
  news_.opened = MapProgressRules::UnlockNewPath(game);
  MapProgressRules::RepairGaps(game.progress);
  MapProgressRules::NoteNextMission(game);
  news_.challenges = MapChallenges::Renew(game, now);
  MapChests::Renew(game, now);
  plan_ = MapPlan::Of(game.progress);
  auto& shown = Blackboard::Instance()->starsOnMap;
  for (const MapPlan::Mission& mission : plan_.missions) {
    auto before = shown.find(mission.match->name);
    // A mission that was not on the map before is no win, so the first visit has none to show. One
    // that goes from 1 star to 3 is noted with 1 as its stars before; if several have risen, the
    // last in the plan is shown.
    if (before == shown.end() || before->second >= mission.stars) continue;
    news_.wonMission = mission.match->name;
    news_.starsBefore = before->second;
  }
  // Rebuilt from the plan, so a win is news on one visit and not again on the next.
  shown.clear();
  for (const MapPlan::Mission& mission : plan_.missions) shown[mission.match->name] = mission.stars;
  SaveSoon();
}

bool MapManager::IsOpening(const std::string& path) const {
  // Of several paths opened at once, just the last one parts its clouds, and only while the show
  // is going on.
  return !IsIdle() && !news_.opened.empty() && news_.opened.back()->Id() == path;
}

void MapManager::ExitScene() {
  // Kept for the next Initialize, which starts the camera from there.
  if (CameraBehaviour* camera = CameraBehaviour::Instance)
    Blackboard::Instance()->mapCamPos = camera->object->Position();
  StopRoutines();
}

void MapManager::StandMissions() {
  for (const MapPlan::Mission& planned : plan_.missions) {
    if (auto at = PlaceOf(planned.path->Id(), planned.place))
      StandMission(planned, *at);
    else
      Log::Error("[ERROR] The map has no place for {0}", planned.match->name);
  }
  // What a win has opened waits until the win is shown.
  if (news_.wonMission.empty())
    MarkNextMission();
  else if (const MapPlan::Mission* next = plan_.Next(); next && news_.starsBefore == 0)
    if (CampaignMapMission* mission = FindMission(next->match->name)) {
      mission->isAvailable = false;
      mission->Refresh();
    }
}

void MapManager::StandMission(const MapPlan::Mission& planned, vec3 at) {
  Object& made = Stand(planned.match->name, at);
  made.SetLocalEuler({0, 180, 0});
  auto& mission = AddWithCollider<CampaignMapMission>(made, planned.isBoss ? 3.4f : 1.3f);
  mission.mission = planned.match;
  mission.pathId = planned.path->Id();
  mission.place = planned.place;
  mission.isAvailable = planned.isAvailable;
  mission.isBoss = planned.isBoss;
  bool isWon = planned.match->name == news_.wonMission;
  // The mission just won starts with its old stars; the new ones are left to the show.
  mission.stars = isWon ? news_.starsBefore : planned.stars;
  mission.GlobalMissionIndex = planned.match->totalMissionIndex;
  made.Add<ModelView>().model = missionModel;
  mission.Refresh();
  missions_.push_back(mission);
  // Compared by address, so the argument must be the plan's own entry and not a copy.
  if (&planned != plan_.Boss()) return;
  auto& boss = made.Add<MapBossInfo>();
  // The anchor is an object of its own, so its scale makes the boss larger without touching the
  // mission.
  boss.bossAnchor = Stand("Boss", at + ON_THE_DAIS);
  boss.bossAnchor->SetLocalEuler({0, 180, 0});
  boss.bossAnchor->SetLocalScale(vec3(BOSS_SCALE));
  boss.bossDialogKey = planned.path->bossDialogKey;
  // boss_ stays empty when the match has no boss, though the component remains on the mission.
  if (boss.CreateBoss(*planned.match)) boss_ = boss;
}

void MapManager::MarkNextMission() {
  const MapPlan::Mission* next = plan_.Next();
  CampaignMapMission* mission = next ? FindMission(next->match->name) : nullptr;
  if (!mission) return;
  mission->isAvailable = true;
  mission->Refresh();
  // This can be called again after a win: the ring is made once, and a boss mission gets none.
  if (next->isBoss || ring_) return;
  ring_ = Stand("Ring", mission->object->Position() + vec3(0, 0.05f, 0)).Add<FloorRing>();
  ring_->colour = "reach+1";
  ring_->radius = 2.7f;
}

// Null when the scenery lacks the place; otherwise the new mission is also listed in randoms_,
// where the searches below find it.
RandomMapMission* MapManager::Stand(const MapChallenges::Challenge& match, const std::string& model, int missionIndex) {
  auto at = PlaceOf(match->pathTransformId, match->cityTransformId);
  if (!at) return nullptr;
  Object& made = Stand(match->id, *at);
  made.SetLocalEuler({0, 180, 0});
  auto& mission = AddWithCollider<RandomMapMission>(made, 1.3f);
  mission.pathId = match->pathTransformId;
  mission.place = match->cityTransformId;
  mission.SetRandomMatchSnapshot(match, missionIndex);
  made.Add<ModelView>().model = model;
  randoms_.push_back(mission);
  return &mission;
}

// Numbered along the road. New ones are not seen before their time has come.
void MapManager::StandChallenges() {
  const MapChallenges::News& news = news_.challenges;
  std::map<MatchDifficulties, int> count;
  auto all = MapProgressRules::CampaignOf(CurrentGame::gameData->progress).randonMatchs;
  // The challenge just won has left the saved game, so it is added to this copy of the list to be
  // seen once more. Its place may already have gone to a new one; both then stand there, and the
  // won one, being in front, is found first.
  if (news.won) all.insert(all.begin(), news.won);
  for (const MissionPath* path : plan_.open)
    for (const std::string& place : path->Places("challenge"))
      for (const MapChallenges::Challenge& challenge : all) {
        if (challenge->pathTransformId != path->Id() || challenge->cityTransformId != place) continue;
        // Each difficulty counts for itself from zero: normal, hard, normal along the road get 0,
        // 0 and 1.
        RandomMapMission* made = Stand(challenge, challengeModel, count[challenge->difficulty]++);
        if (!made) continue;
        made->Refresh();
        bool isNew = challenge == news.epic || challenge == news.hard ||
                     std::find(news.normal.begin(), news.normal.end(), challenge) != news.normal.end();
        made->object->SetActive(!isNew);
      }
}

RandomMapMission* MapManager::SearchChallenge(const std::string& pathId, const std::string& spawnPointId) const {
  for (auto& standing : randoms_)
    if (standing && standing->pathId == pathId && standing->place == spawnPointId) return standing;
  Log::Error("[ERROR] Can't find challenge spawn point in path:{0} with point id: {1}", pathId, spawnPointId);
  return nullptr;
}

std::vector<std::pair<std::string, std::string>> MapManager::FreePlaces(const std::string& kind) const {
  std::vector<std::pair<std::string, std::string>> free;
  for (const MissionPath* path : plan_.open)
    for (const std::string& place : path->Places(kind)) {
      // Goes by the challenges that stand on the map, not by the saved game; chests don't make a
      // place taken.
      bool isTaken = std::any_of(randoms_.begin(), randoms_.end(), [&](auto& standing) {
        return standing && !standing->ItsFree() && standing->pathId == path->Id() && standing->place == place;
      });
      if (!isTaken) free.emplace_back(path->Id(), place);
    }
  return free;
}

void MapManager::StandChests() {
  GameData& game = *CurrentGame::gameData;
  auto stand = [&](const MissionPath& path, const std::string& place) -> MapChest* {
    auto at = PlaceOf(path.Id(), place);
    if (!at) return nullptr;
    Object& made = Stand(place, *at);
    made.SetLocalEuler({0, 165, 0});
    auto& chest = made.Add<MapChest>();
    chest.path = &path;
    chests_.emplace_back(chest);
    return &chest;
  };
  for (const MissionPath* path : plan_.open)
    for (auto& content : path->missionChests)
      if (MapChests::CanInstantiateChest(game, *path, content))
        if (MapChest* chest = stand(*path, MissionPath::ChestPlace(content.mission))) {
          // Points into the path's own list, which must outlive the chest and must not be changed
          // meanwhile.
          chest->missionChest = &content;
          chest->object->SetActive(!IsOpening(path->Id()));  // until the clouds have gone
        }
  // An id whose path is not open, or whose place the scenery lacks, gets no object here but stays
  // in the saved game.
  for (const std::string& id : MapProgressRules::CampaignOf(game.progress).chestsPositions) {
    auto [pathId, place] = MapChests::PlaceOf(id);
    for (const MissionPath* path : plan_.open)
      if (path->Id() == pathId)
        if (MapChest* chest = stand(*path, place)) chest->id = id;
  }
}

void MapManager::StandCaravan() {
  // The place belongs to the last open path. The caravan stands there while another path is
  // locked, the end of the world when none is left.
  auto at = plan_.open.empty() ? std::nullopt : PlaceOf(plan_.open.back()->Id(), "caravan");
  if (at && !plan_.locked) end_ = Stand("End of the world", *at);
  if (at && plan_.locked) {
    caravan_ = Stand("Caravan", *at);
    caravan_->SetLocalEuler({0, 60, 0});
    caravan_->SetLocalScale(vec3(1.5f));
    caravan_->Add<ModelView>().model = "parts/caravan";
  }
}

// All land but that of the open paths, also where there are no missions yet. What opens on this visit is covered, too:
// its clouds part before the player's eyes.
void MapManager::CoverLockedPaths() {
  auto isOpen = [&](const std::string& id) {
    return std::any_of(plan_.open.begin(), plan_.open.end(), [&](auto* path) { return path->Id() == id; });
  };
  // Closed paths get an object at their entrance, without regard to the clouds.
  for (const MissionPath* path : MissionPath::All())
    if (auto entrance = PlaceOf(path->Id(), "mission 0"); entrance && !isOpen(path->Id()))
      locked_.emplace_back(path, Stand(path->Id(), *entrance));
  // Runs by number until a path has no middle in the scenery, so the numbers there must have no
  // gap: the land behind one would stay uncovered.
  for (int i = 0; auto middle = PlaceOf(MissionPath::IdOf(i), "middle"); ++i) {
    std::string id = MissionPath::IdOf(i);
    if (isOpen(id) && !IsOpening(id)) continue;
    for (vec2 at : CLOUDS) {
      Object& cloud = Stand("Cloud", {middle->x + at.x, CLOUD_HEIGHT, middle->z + at.y});
      cloud.SetLocalScale(vec3(CLOUD_SCALE));
      // The turn comes from the offset, so neighbours differ but look the same on every visit:
      // (-14, -11) gives -238 - 341 = -579 degrees.
      cloud.SetLocalEuler({0, at.x * 17 + at.y * 31, 0});
      clouds_[id].push_back(cloud.Add<CloudView>());
    }
  }
}

void MapManager::LookAtNextMission() {
  CameraBehaviour* camera = CameraBehaviour::Instance;
  if (!camera) return;
  // With nothing left to play, the mission played last is looked at instead.
  const MapPlan::Mission* seen = plan_.Next() ? plan_.Next() : plan_.LastPlayed();
  if (!seen) return;
  auto middle = PlaceOf(seen->path->Id(), "middle");
  CampaignMapMission* mission = FindMission(seen->match->name);
  if (!mission || !middle) return;
  // A mission at x 0 in a region with its middle at x 10 puts the view at 6.8. A boss at x 0 is
  // then more than 5 away, so the view moves up by 3 instead of 1.
  vec3 at = glm::mix(mission->object->Position(), *middle, TOWARDS_THE_REGION);
  bool isBeside = boss_ && std::abs(boss_->object->Position().x - at.x) > BESIDE_THE_MIDDLE;
  at.z += isBeside ? UP_BESIDE : UP_TO_THE_BOSS;
  camera->GoTo(at, OVERVIEW, false, 0);
}

CampaignMapMission* MapManager::FindMission(const std::string& mission) const {
  for (auto& standing : missions_)
    if (standing && standing->mission->name == mission) return standing;
  // Also the answer for a mission of the plan that the scenery has no place for.
  return nullptr;
}

CampaignMapMission* MapManager::LastCampaignMission() const {
  const MapPlan::Mission* next = plan_.Next();
  // The last mission played stands in only when no path is locked any more. With one still locked
  // and nothing to play before it, the answer is null.
  if (!next && !plan_.locked) next = plan_.LastPlayed();
  return next ? FindMission(next->match->name) : nullptr;
}
