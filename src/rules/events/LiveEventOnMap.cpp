#include "rules/events/LiveEventOnMap.h"

#include "core/CityCamera.h"
#include "core/effects/ParticleSystemManager.h"
#include "core/scenes/QevSceneLoader.h"
#include "core/sound/SoundManager.h"
#include "data/player/CurrentGame.h"
#include "data/player/PlayersOwn.h"
#include "data/player/ProgressRecords.h"
#include "data/storage/SaveSoon.h"
#include "engine/base/log.h"
#include "engine/base/random.h"
#include "engine/render/cloud_view.h"
#include "engine/world/tween.h"
#include "engine/world/world.h"
#include "rules/events/LiveEventRun.h"

namespace {
constexpr const char* MODEL = "parts/event";  // of those that name none
constexpr const char* REWARD = "Reward";      // a chest beside an event that is over
constexpr float NEAR_ZOOM = 0.2f, FLIGHT = 0.8f, BEFORE_IT_FALLS = 0.5f;
PlayersOwn<bool> wantsCamera;

// What is left of an event whose time is over, or that is gone: only its reward.
bool IsOver() {
  const LiveEventRun::Mode mode = LiveEventRun::GetMode();
  return mode == LiveEventRun::Mode::Finished || mode == LiveEventRun::Mode::None;
}
std::optional<DateTime> GetNextTurn(const SerializableLiveEvent& event) {
  return IsOver() ? std::nullopt : std::optional(event.GetNextTurn());
}

bool MayStand() {
  const auto event = LiveEventManager::Current();
  if (!event || !CurrentGame::Progress().liveEventData) return false;
  std::string reason;
  if (!event->MeetPrivatePreRequiremenets(reason)) {
    Log::Info("Discarting event: {0} because doesn't meet private requirements reason: {1}", event->id, reason);
    return false;
  }
  if (IsOver()) return LiveEventRun::HasRewardToBeClaimed();
  bool isDone = LiveEventRun::Mine()->isClaimed && !event->m_canBeReplayed;
  return !isDone;
}

// Its old place, while that is on an open road and free; else another one.
std::optional<std::pair<std::string, std::string>> ChoosePlace(const MapManager& map, const LiveEventData& run) {
  auto free = map.FreePlaces("event");
  std::pair<std::string, std::string> before{run.pathTransformId, run.cityTransformId};
  if (std::find(free.begin(), free.end(), before) != free.end()) return before;
  if (free.empty()) {
    Log::Warning("[Single Player Event] There is no space for create the Single Player Event: {0}", run.eventId);
    return std::nullopt;
  }
  return Random::General().Pick(free);
}

// Clouds hang high and in front of what they cover; those that would hide the event go.
void ClearTheSky(const MapManager& map, vec3 event) {
  constexpr float IN_FRONT = 5, AROUND = 9;
  vec2 covers(event.x, event.z + IN_FRONT);
  for (auto& [path, clouds] : map.Clouds())
    for (auto& cloud : clouds)
      if (cloud && glm::distance(vec2(cloud->object->Position().x, cloud->object->Position().z), covers) < AROUND)
        cloud->object->SetActive(false);
}

std::shared_ptr<RandomMatchSnapshot> MakeSign(const std::pair<std::string, std::string>& place) {
  const SerializableLiveEvent& event = *LiveEventManager::Current();
  auto match = std::make_shared<RandomMatchSnapshot>();
  match->id = event.id;
  match->type = MatchTypes::SINGLE_PLAYER_EVENT;
  match->missionNameKey = event.id.empty() ? "EVENT_FIGHT_WON" : event.m_titleKey;
  match->pathTransformId = place.first;
  match->cityTransformId = place.second;
  match->endDate = GetNextTurn(event);
  return match;
}

std::string ModelOf(const SerializableLiveEvent& event) {
  std::string own = event.m_liveMatches ? event.m_liveMatches->m_worldMapPrefabPath : "";
  if (own.empty()) return MODEL;
  if (Assets::Exists("models/" + own)) return own;
  Log::Error("[ERROR] There is no model {0} for the event {1}", own, event.id);
  return MODEL;
}

void Stand(MapManager& map) {
  if (LiveEventOnMap::Find() || !MayStand()) return;
  LiveEventData& run = *CurrentGame::Progress().liveEventData;
  auto place = ChoosePlace(map, run);
  const SerializableLiveEvent& event = *LiveEventManager::Current();
  RandomMapMission* made = place ? map.Stand(MakeSign(*place), ModelOf(event), 0) : nullptr;
  if (!made) return;
  made->Get<ModelView>()->swaps = std::string("team:") + LiveEventOnMap::LookOf(event).colour;
  ClearTheSky(map, made->object->Position());
  run.SetPathAndCityTrasnformId(place->first, place->second);
  if (run.isNew) made->object->SetActive(false);  // until its time has come
}

// Before the player's eyes, when it is new to him. The map doesn't wait for it: who is quick presses as it comes.
void ShowNew(MapManager& map) {
  RandomMapMission* mission = LiveEventOnMap::Find();
  bool flies = std::exchange<bool>(wantsCamera, false);
  if (!mission) return;
  LiveEventData& run = *CurrentGame::Progress().liveEventData;
  if (!run.isNew && !flies) return;
  map.Fly(mission->object->Position(), NEAR_ZOOM, FLIGHT);
  if (!std::exchange(run.isNew, false)) return;
  SaveSoon();
  map.After(BEFORE_IT_FALLS, [mission = Ref(mission), map = Ref(&map)] {
    if (!mission || !map) return;
    map->Appear(*mission);
    map->OnPlacesChanged();
  });
}

// Another event may have taken the place of the one that stands there.
void Renew(MapManager& map) {
  RandomMapMission* standing = LiveEventOnMap::Find();
  const auto event = LiveEventManager::Current();
  if (standing && (!event || standing->RandomMatchSnapshot->id != event->id || !MayStand())) {
    standing->Reset();
    standing->object->SetActive(false);
    standing = nullptr;
  }
  if (standing) return;
  Stand(map);
  map.OnPlacesChanged();
}

void StandReward(Object& event) {
  if (!event.Find(REWARD)) World::Get().Instantiate(*Assets::Template("templates/event_reward"), &event).name = REWARD;
}

// What was announced may begin, and what is on end, while the player looks at the map.
void RefreshTime(MapManager& map) {
  RandomMapMission* sign = LiveEventOnMap::Find();
  const auto event = LiveEventManager::Current();
  if (!sign || !event) return;
  if (IsOver() && LiveEventRun::HasRewardToBeClaimed()) StandReward(*sign->object);
  auto next = GetNextTurn(*event);
  if (std::exchange(sign->RandomMatchSnapshot->endDate, next) != next) map.OnPlacesChanged();
}

void OnStanding(MapManager& map) {
  Stand(map);
  map.Every(1, [&map] { RefreshTime(map); });
  map.OnMapProgressChange.Add(&map, [&map](MapProgress progress) {
    // The calendar is asked for while the map opens, and may answer at any time until the end.
    if (progress != MapProgress::GENERATE_SINGLE_PLAYER_EVENTS && progress != MapProgress::MAP_INI_FINISHED) return;
    Renew(map);
    ShowNew(map);
  });
}

// Behind a window nobody would see it come, and would find himself elsewhere afterwards.
Routine ShowNewWhenSeen(MapManager& map) {
  constexpr double LONGEST_WINDOW = 600;
  auto isSeen = [] { return QevSceneLoader::CanLoad() && (!CityCamera::current || CityCamera::current->CanMove()); };
  co_await Until(isSeen, LONGEST_WINDOW);
  ShowNew(map);
}

// The next event has come while the player looks at the map.
void OnConfigured(const LiveEventManager::EventPtr&) {
  MapManager* map = MapManager::Instance;
  if (!map || !map->IsIdle()) return;
  Renew(*map);
  map->StartRoutine(ShowNewWhenSeen(*map));
}
}  // namespace

void LiveEventOnMap::Initialize() {
  MapManager::OnStanding.Add(LiveEventManager::Instance, &OnStanding);
  LiveEventManager::OnLiveEventConfigured.Add(LiveEventManager::Instance, &OnConfigured);
}

LiveEventOnMap::Look LiveEventOnMap::LookOf(const SerializableLiveEvent& event) {
  const auto& chain = event.m_chainedMatch;
  const SerializableChainedMatch::Stage* first = event.GetStage(0);
  if (!first) return {"event", "violet"};
  if (chain->GetStagesCount() > 1) return {"chained", "violet"};
  switch (first->matchMode) {
    case MatchMode::ROUNDS_SURVIVAL:
      return {"survival", "gold"};
    case MatchMode::ROUNDS:
      return {"rounds", "azure"};
    default:
      return {"event", "violet"};
  }
}

void LiveEventOnMap::MoveCameraToEventNextTimeWeEnterInMap() { wantsCamera = true; }

RandomMapMission* LiveEventOnMap::Find() {
  if (!MapManager::Instance) return nullptr;
  for (auto& standing : MapManager::Instance->RandomMissions())
    if (standing && standing->Kind() == MatchTypes::SINGLE_PLAYER_EVENT) return standing;
  return nullptr;
}

void LiveEventOnMap::Disappear() {
  constexpr float GOING = 0.5f;
  RandomMapMission* mission = Find();
  if (!mission) return;
  ParticleSystemManager::Instance()->Emit("confetti", mission->object->Position() + vec3(0, 1, 0));
  SoundManager::PlayUI("slide");
  mission->RandomMatchSnapshot = nullptr;
  Object* reward = mission->object->Find(REWARD);  // goes first
  if (reward) Tweens::Scale(*reward, vec3(0), GOING).Easing(Ease::InBack);
  Tweens::Scale(*mission->object, vec3(0), GOING).Delay(reward ? GOING : 0).Easing(Ease::InBack);
  MapManager::Instance->OnPlacesChanged();
}
