/*
 * Lays the HUD over the map and keeps its signs, road title and flying rewards in step with
 * MapManager. Init subscribes to the manager and draws everything once; after that ShowSigns runs
 * again when places change or the map has finished its opening, and each progress step may send
 * stars or helmets. Signs are reused between runs through signs_, keyed by place and layout. A tap
 * on a mission comes back through MapMission::OnTapped and is sent to the window registered for
 * its kind in Kinds(). OnFrame follows the camera and rewrites the title when another road comes
 * nearest.
 */
#include "windows/map/MapHud.h"

#include "core/LandDrag.h"
#include "core/scenes/SceneSignals.h"
#include "core/sound/SoundManager.h"
#include "engine/base/log.h"
#include "engine/input/pointer.h"
#include "engine/ui/follow.h"
#include "rules/city/view/CameraBehaviour.h"
#include "rules/league/MultiplayerManager.h"
#include "rules/map/MapManager.h"
#include "rules/map/MapSettings.h"
#include "rules/matches/definitions/CampaignMatch.h"
#include "windows/common/floats/FlyingIcon.h"
#include "windows/common/popups/ErrorMessageManager.h"
#include "windows/map/BossDialog.h"
#include "windows/map/CampaignMissionWindow.h"
#include "windows/map/ChallengeProgressUI.h"
#include "windows/map/MapNotifications.h"
#include "windows/map/MissionButtons.h"
#include "windows/map/MissionChestInMap.h"
#include "windows/map/RandomMissionWindow.h"
#include "windows/map/WayOn.h"
#include "windows/rewards/WorldMapRewardsWindow.h"

DESCRIBE(MapHud) {
  type.Base<ResourceHud>();
  FIELDS(timeToFocusOnNextMission, notifications, cityBtn, goToLastMissionButton, roadName, nextName, nextNumber,
         roadStars, progressOfNormalCombats, progressOfHardCombats);
}
DESCRIBE(WorldMapHudFactory) { type.Base<Component>(); }

void WorldMapHudFactory::OnCreate() {
  // Without the template an error is logged and the scene goes on with no HUD.
  Object* layout = Assets::Template(std::string("layouts/") + k_prefabName);
  if (!layout) return Log::Error("Prefab not found: {0}", k_prefabName);
  Object& hud = World::Get().Instantiate(*layout);
  hud.name = k_prefabName;
  World::Get().PutOnScreenClock(hud);
}

namespace {
template <class Window>
void OpenWindow(MapMission& mission) {
  auto& window = QevWindow::Of<Window>();
  // Setup may refuse the mission, and then the window stays closed.
  if (window.Setup(mission)) window.Open();
}

void OpenCampaignMission(MapMission& mission) {
  // The cast holds because Kinds() ties this function to MatchTypes::CAMPAIGN alone.
  auto& place = static_cast<CampaignMapMission&>(mission);
  if (place.isAvailable) return OpenWindow<CampaignMissionWindow>(mission);
  // GlobalMissionIndex counts from 0 while the signs show it plus one, so the raw index names the
  // previous mission: a tap on sign 5 has index 4 and asks for mission 4.
  ErrorMessageManager::Tell({"MISSION_LOCKED_ERROR", {std::to_string(place.GlobalMissionIndex)}});  // the one before
}

// All can see it from the road, but its door is in the city.
class ArenaOnMap : public Component, public PointerHandler {
 public:
  DESCRIBED_CLASS(ArenaOnMap)
  void OnPointerClick(const PointerEvent&) override {
    // A press that ended a drag, came during the news or fell while a window was open is not meant
    // for the arena.
    if (LandDrag::WasLastPress() || MapManager::ShowsNews() || QevWindow::GetOpenedWindows() > 0) return;
    ErrorMessageManager::Tell({"ARENA_ON_MAP", {std::to_string(MultiplayerManager::Instance->arenaLevel)}});
  }
};
DESCRIBE(ArenaOnMap) { type.Base<Component>(); }

// Puts an arena on each open road that has an "arena" place. Nothing here looks for one that
// already stands, so it belongs to Init and not to ShowSigns, which runs many times.
void StandArena(const MapManager& map) {
  for (const MissionPath* path : map.Plan().open)
    if (auto at = map.PlaceOf(path->Id(), "arena"))
      World::Get().Instantiate(*Assets::Template("templates/map_arena"), map.object).SetPosition(*at);
}
}  // namespace

// ShowSigns and the tap handler both look kinds up here. A kind that is not listed gets no sign,
// and a tap on such a mission ends in the log. The map is returned by reference so that others can
// add to it.
std::map<MatchTypes, MapHud::Kind>& MapHud::Kinds() {
  static std::map<MatchTypes, Kind> kinds{{MatchTypes::CAMPAIGN, {"MissionSign", OpenCampaignMission}},
                                          {MatchTypes::CHALLENGE, {"ChallengeSign", OpenWindow<RandomMissionWindow>}}};
  return kinds;
}

void MapHud::OnCreate() {
  Instance = this;
  ResourceHud::OnCreate();
  cityBtn->OnClickEvent.Add(this, &MapHud::OnCityTouch);
  goToLastMissionButton->OnClickEvent.Add(this, &MapHud::GoToLastMissionButton_OnClickEvent);
  MapMission::OnTapped.Add(this, &MapHud::HandleOnMissionButtonClicked);
  MapBossInfo::OnSpeaks.Add(this, &MapHud::ShowBossDialog);
  MissionChestInMap::OnMissionChestOpened.Add(this, [](MissionChestInMap&, MapChests::Bundle rewards) {
    QevWindow::CloseAll();
    QevWindow::Of<WorldMapRewardsWindow>().Open(std::move(rewards));
  });
}

void MapHud::Init(const UserInfo& user) {
  ResourceHud::Init(user);
  // In a scene without a map manager only the resource part of the HUD is set up.
  if (!MapManager::Instance) return;
  MapManager::Instance->OnMapProgressChange.Add(this, &MapHud::HandleOnMapProgressChange);
  MapManager::Instance->OnPlacesChanged.Add(this, &MapHud::ShowSigns);
  StandArena(*MapManager::Instance);
  ShowChests();
  ShowSigns();
  ShowWayOn();
  ShowChallengeProgress();
}

Object& MapHud::SignLayer() const { return *GetHudLayerGroup(CanvasLayer::FLOATING_BACK)->object; }

// A sign that stays keeps the press that it works on, whatever comes and goes around it.
Object& MapHud::SignOver(Object& place, const std::string& layout) {
  // Place and layout together identify a sign, so one place whose layout changes gets a new sign.
  // An entry whose object is gone does not match; it stays unwanted and is dropped at the end of
  // ShowSigns.
  auto known = std::find_if(signs_.begin(), signs_.end(), [&](const Sign& sign) {
    return sign.object && sign.place == &place && sign.layout == layout;
  });
  if (known == signs_.end()) {
    Object& made = World::Get().Instantiate(*Assets::Template("layouts/" + layout), &SignLayer());
    // insert may move the vector's storage, so the iterator it returns replaces the old one.
    // Callers get the Object and not the Sign, and their reference outlives later growth.
    known = signs_.insert(known, {layout, place, made});
  }
  known->isWanted = true;
  return *known->object;
}

void MapHud::ShowChests() {
  for (auto& chest : MapManager::Instance->Chests())
    if (chest) MissionChestInMap::Show(*chest, SignLayer());
}

void MapHud::ShowSigns() {
  notifications->Refresh();
  // Mark and sweep: all signs start as unwanted, SignOver marks those asked for again, and the
  // erase at the end destroys the rest. A sign that is not asked for between these two steps
  // disappears.
  for (Sign& sign : signs_) sign.isWanted = false;
  MapManager& map = *MapManager::Instance;
  for (auto& [path, place] : map.LockedPaths())  // the caravan itself tells of the first one
    if (path != map.Plan().locked || !map.CaravanPlace())
      SignOver(*place, "PathSign").Get<CaravanUpgradeButton>()->Setup(*path, *place);
  if (Object* place = map.CaravanPlace())
    SignOver(*place, "CaravanSign").Get<CaravanUpgradeButton>()->Setup(*map.Plan().locked, *place);
  if (Object* end = map.EndOfWorld()) SignOver(*end, "ComingSoonSign").Get<Follow>()->target = end;
  // With no next mission in the plan this is null, and all campaign missions get the plain sign.
  CampaignMapMission* next = map.Plan().Next() ? map.LastCampaignMission() : nullptr;
  for (auto& mission : map.CampaignMissions()) {
    // When a mission stops being the next one, its layout name changes. The big sign is then left
    // unwanted and swept away, and a plain one is made in the same run.
    bool isNext = mission.Get() == next && next->isAvailable;
    Object& sign = SignOver(*mission->object, isNext ? "NextMissionSign" : Kinds()[MatchTypes::CAMPAIGN].sign);
    sign.Get<AbstractMissionButton>()->Setup(*mission);
    // Missions on a road that is still opening keep a hidden sign. The run at MAP_INI_FINISHED
    // asks IsOpening again and can show it.
    sign.SetActive(!map.IsOpening(mission->pathId));
  }
  for (auto& mission : map.RandomMissions()) {
    // Free slots hold no match to show, and an inactive place must not have a sign hanging over
    // it.
    if (!mission || mission->ItsFree() || !mission->object->IsActive()) continue;
    auto kind = Kinds().find(mission->Kind());
    if (kind != Kinds().end())
      SignOver(*mission->object, kind->second.sign).Get<AbstractMissionButton>()->Setup(*mission);
  }
  std::erase_if(signs_, [](Sign& sign) {
    if (!sign.isWanted && sign.object) sign.object->Destroy();
    return !sign.isWanted;
  });
}

void MapHud::HandleOnMapProgressChange(MapProgress progress) {
  MapManager& map = *MapManager::Instance;
  if (progress == MapProgress::MAP_INI_FINISHED) ShowSigns();  // also those that lay under clouds
  if (progress == MapProgress::CONSUME_LAST_CHALLENGE) SendStars(map);
  // Called at every step, since SendHelmets picks out the steps that concern it.
  SendHelmets(map, progress);
}

// From the middle of the screen to the mission that has brought them.
void MapHud::SendStars(MapManager& map) {
  constexpr float GROW = 0.3f, FLIGHT = 0.45f, BETWEEN = 0.2f, SIZE = 110;
  CampaignMapMission* mission = map.FindMission(map.News().wonMission);
  // The mission on the map still holds the star count from before the win, while the plan holds
  // the new one. The loop below flies just the difference.
  const MapPlan::Mission* now = mission ? map.Plan().Find(mission->mission->name) : nullptr;
  auto to =
      now && CameraView::Main() ? Follow::OnCanvas(*CameraView::Main(), mission->object->Position()) : std::nullopt;
  if (!to) return;
  float start = 0;
  // With 1 star before and 3 now, two icons fly, starting at 0 and 0.2 seconds. A win that brings
  // no more stars than before sends none.
  for (int star = mission->stars; star < now->stars; ++star, start += BETWEEN) {
    Image& icon = FlyingIcon::Make(*goToLastMissionButton->Get<Rect>(), "star", SIZE, *to - vec2(0, 210));
    Object& object = *icon.object;
    Timeline way(icon);
    way.Append(Tweens::Scale(object, vec3(0), GROW).From().Delay(start).Easing(Ease::OutBack));
    way.Append(FlyingIcon::Fly(icon, *to, FLIGHT).Easing(Ease::InQuad));
    way.Join(Tweens::Scale(object, vec3(0.35f), FLIGHT).Easing(Ease::InQuad));
    // Capturing a C++ reference by reference binds to the object it refers to, so this stays valid
    // after the loop turn has ended.
    way.OnComplete([&object] { object.Destroy(); });
    map.Prolong(way.Length());
  }
}

void MapHud::SendHelmets(MapManager& map, MapProgress progress) {
  constexpr float UNTIL_IT_GOES = MapShow::LOOK + 0.4f, CAMERA = 0.8f;
  const MapChallenges::News& news = map.News().challenges;
  auto placeOf = [&](const MapChallenges::Challenge& challenge) {
    // A challenge whose place can't be found sends its helmet from the world's origin.
    return map.PlaceOf(challenge->pathTransformId, challenge->cityTransformId).value_or(vec3(0));
  };
  // An epic win fills neither display, as no harder challenge is unlocked by it.
  if (progress == MapProgress::CONSUME_LAST_CHALLENGE && news.won && news.won->difficulty != MatchDifficulties::EPIC) {
    auto* display =
        news.won->difficulty == MatchDifficulties::HARD ? progressOfHardCombats.Get() : progressOfNormalCombats.Get();
    // UNTIL_IT_GOES already contains MapShow::LOOK, so that part is taken off again before the
    // step is prolonged.
    map.Prolong(display->IncreaseProgress(placeOf(news.won), UNTIL_IT_GOES) - MapShow::LOOK);
  }
  // The displays are one level behind what they unlock: hard wins lead to an epic challenge, so
  // its arrival empties the hard display, and a new hard challenge empties the normal one.
  if (progress == MapProgress::GENERATE_EPIC_CHALLENGES && news.epic)
    map.Prolong(progressOfHardCombats->ResetProgress(placeOf(news.epic), CAMERA));
  if (progress == MapProgress::GENERATE_HARD_CHALLENGES && news.hard)
    map.Prolong(progressOfNormalCombats->ResetProgress(placeOf(news.hard), CAMERA));
}

void MapHud::ShowChallengeProgress() {
  const MapSettings& settings = MapSettings::Get();
  const MapChallenges::News& news = MapManager::Instance->News().challenges;
  progressOfNormalCombats->Initialize(settings.normalChallengesToUnlockHard, news.normalWins);
  progressOfHardCombats->Initialize(settings.hardChallengesToUnlockEpic, news.hardWins);
}

void MapHud::ShowBossDialog(MapBossInfo& boss) {
  BossDialog::ShowDialog(boss, *GetHudLayerGroup(CanvasLayer::FLOATING_FRONT)->object);
}

void MapHud::OnFrame() {
  ResourceHud::OnFrame();
  const MissionPath* road = RoadInSight();
  // When no road is found the exchange is skipped and the last title stays. Otherwise the texts
  // are written when the nearest road changes, not on every frame.
  if (road && road != std::exchange(seenRoad_, road)) ShowRoad(*road);
}

// Whose middle is nearest to that of the screen.
const MissionPath* MapHud::RoadInSight() const {
  if (!MapManager::Instance || !CameraBehaviour::Instance) return nullptr;
  vec3 seen = CameraBehaviour::Instance->GetFloorCenteredPosition();
  const MissionPath* nearest = nullptr;
  float least = 0;
  for (const MissionPath* path : MapManager::Instance->Plan().open) {
    auto middle = MapManager::Instance->PlaceOf(path->Id(), "middle");
    float away = middle ? glm::distance(*middle, seen) : 0;
    // The first road with a middle is taken whatever its distance, because least starts at 0 and
    // would beat it. On a tie the earlier road stays.
    if (middle && (!nearest || away < least)) nearest = path, least = away;
  }
  return nearest;
}

// The button that leads to the next mission.
void MapHud::ShowWayOn() {
  WayOn way = WayOn::Of(MapManager::Instance->Plan());
  nextName->text = way.name;
  nextNumber->text = way.number;
}

void MapHud::ShowRoad(const MissionPath& path) {
  int won = 0, all = 0;
  // Each mission can bring 3 stars. A road of 5 missions with 9 stars won shows "9 / 15" and a bar
  // at 0.6; one without missions shows an empty bar instead of dividing by zero. Missions are
  // matched by the path's address, so path must come from the current plan.
  for (const MapPlan::Mission& mission : MapManager::Instance->Plan().missions)
    if (mission.path == &path) won += mission.stars, all += 3;
  // Distances count from 0, so the road at distance 0 is titled as number 1.
  roadName->text =
      Words::Key("ROAD_TITLE", {std::to_string(path.availableAtCaravanDistance + 1), Words::Key(path.nameKey).Get()});
  roadStars->text = std::to_string(won) + " / " + std::to_string(all);
  roadStars->value = all ? float(won) / float(all) : 0;
}

void MapHud::HandleOnMissionButtonClicked(MapMission& mission) {
  if (QevWindow::GetOpenedWindows() > 0) return;
  if (auto kind = Kinds().find(mission.Kind()); kind != Kinds().end()) return kind->second.open(mission);
  Log::Error("[ERROR] No case defined for mission of type: {0}", EnumName(mission.Kind()));
}

void MapHud::OnCityTouch(Object&) { SceneSignals::WantsHome.Raise(); }

void MapHud::GoToLastMissionButton_OnClickEvent(Object&) {
  MapManager* map = MapManager::Instance;
  if (!map) return;
  CampaignMapMission* mission = map->LastCampaignMission();
  // Without a campaign mission to go to, the camera heads for the caravan.
  Object* target = mission ? mission->object : map->CaravanPlace();
  CameraBehaviour* camera = CameraBehaviour::Instance;
  if (!target || !camera) return;
  // Ends what still runs on the target, so that quick presses don't have two tweens working on one
  // scale.
  Tweens::Kill(*target, true);
  // The punch and its sound wait for 0.9 of the flight: at the default 0.4 seconds they start
  // after 0.36, just before the camera arrives.
  Tweens::PunchScale(*target, vec3(1.2f), 0.3f, 1, 1).Delay(timeToFocusOnNextMission * 0.9f).OnStart([] {
    SoundManager::PlayUI("slide");
  });
  camera->GoTo(target->Position(), 0.1f, true, timeToFocusOnNextMission);
}
