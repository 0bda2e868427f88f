/*
 * Plays the news of a visit as one coroutine, stage after stage, in the order of MapProgress. Each
 * stage is announced by an event before its own show runs, and listeners may ask during that event
 * for more time. The shows take their facts from the map's plan and news and return at once when
 * there is nothing for them. Since they sleep between steps, objects may go meanwhile, and what is
 * needed afterwards is copied or checked again. Taps are answered only after the last stage is
 * reached.
 */
#include "rules/map/MapShow.h"

#include "core/effects/ParticleSystemManager.h"
#include "core/scenes/SceneTransition.h"
#include "core/sound/SoundManager.h"
#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "data/storage/SaveSoon.h"
#include "engine/base/log.h"
#include "engine/render/cloud_view.h"
#include "engine/world/tween.h"
#include "engine/world/world.h"
#include "rules/city/view/CameraBehaviour.h"
#include "rules/gladiators/FighterSurroundings.h"
#include "rules/map/MapManager.h"

namespace {
constexpr double LONGEST_SHOW = 12;  // seconds
constexpr float FAR_ZOOM = 0.5f;     // of the camera's zoom
}  // namespace

void MapShow::Fly(vec3 to, float zoom, float seconds) {
  if (const MapBossInfo* boss = map_.Boss(); boss && boss->IsSpeaking()) {  // his words would stand over another place
    // Tries again later until he has finished; the caller isn't held up, and its own waits run on.
    map_.After(0, [=, this] { Fly(to, zoom, seconds); });
    return;
  }
  if (CameraBehaviour* camera = CameraBehaviour::Instance) camera->GoTo(to, zoom, seconds > 0, seconds);
}

// The extra time is cleared before the event, because listeners ask for theirs while it is raised.
// The other way round, their wishes would be lost.
void MapShow::GoOnTo(MapProgress progress) {
  progress_ = progress;
  longer_ = 0;
  Log::Info("CURRENT PROGRESS IN MAP: {0}", EnumName(progress));
  map_.OnMapProgressChange.Raise(progress);
}

// The extra time is used up by the first call: after Prolong(2), Longer(0.3) waits 2 seconds, and
// another Longer(0.5) in the same stage waits only 0.5.
Wait MapShow::Longer(float least) { return Seconds(std::max(least, std::exchange(longer_, 0.0f))); }

Routine MapShow::Run() {
  progress_ = MapProgress::NONE;
  // News shown behind a scene transition would be missed; the limit keeps a transition that hangs
  // from blocking the map for good.
  co_await Until([] { return !World::Get().Find<SceneTransition>(); }, LONGEST_SHOW);
  const MapNews& news = map_.News();
  GoOnTo(MapProgress::CONSUME_LAST_CHALLENGE);
  co_await ShowWonMission();
  co_await ShowWonChallenge();
  GoOnTo(MapProgress::UNLOCK_NEW_PATH);
  co_await ShowOpenedPaths();
  GoOnTo(MapProgress::BOSS_PRESENTATION);
  co_await ShowBoss();
  GoOnTo(MapProgress::GENERATE_EPIC_CHALLENGES);
  co_await ShowNewChallenge(news.challenges.epic.get());
  GoOnTo(MapProgress::GENERATE_HARD_CHALLENGES);
  co_await ShowNewChallenge(news.challenges.hard.get());
  GoOnTo(MapProgress::GENERATE_NORMAL_CHALLENGES);
  co_await ShowNormalChallenges();
  GoOnTo(MapProgress::GENERATE_SINGLE_PLAYER_EVENTS);
  // This stage has no show of its own and lasts only as long as listeners have asked.
  if (longer_ > 0) co_await Longer(0);
  GoOnTo(MapProgress::MAP_INI_FINISHED);
}

// The flag as it was, until the new stars have come to it; then the road goes on.
Routine MapShow::ShowWonMission() {
  CampaignMapMission* mission = map_.FindMission(map_.News().wonMission);
  if (!mission) co_return;
  co_await Longer(0.3f);
  const MapPlan::Mission* now = map_.Plan().Find(mission->mission->name);
  mission->stars = now->stars;
  mission->Refresh();
  Tweens::PunchScale(*mission->object, mission->object->LocalScale() * 0.25f, 0.3f, 1, 1);
  SoundManager::PlayUI("level-up");
  co_await Seconds(0.4);
  map_.MarkNextMission();
  map_.OnPlacesChanged.Raise();
}

Routine MapShow::ShowWonChallenge() {
  constexpr float GOING = 0.5f;
  const MapChallenges::Challenge won = map_.News().challenges.won;
  RandomMapMission* place = won ? map_.SearchChallenge(won->pathTransformId, won->cityTransformId) : nullptr;
  if (!place) co_return;
  co_await Seconds(LOOK);
  vec3 at = place->object->Position();
  Tweens::Scale(*place->object, vec3(0), GOING).Easing(Ease::InBack);
  // Cleared before the event, so that listeners find the place free although its object is still
  // shrinking.
  place->RandomMatchSnapshot = nullptr;
  map_.OnPlacesChanged.Raise();
  ParticleSystemManager::Instance()->Emit("confetti", at + vec3(0, 1, 0));
  SoundManager::PlayUI("slide");
  // Never shorter than the shrinking itself, since the object is destroyed right after.
  co_await Longer(GOING);
  place->object->Destroy();
}

Routine MapShow::ShowOpenedPaths() {
  constexpr float BEFORE = 1.5f, FLIGHT = 1, PARTING = 3, BETWEEN_CHESTS = 0.2f;
  if (map_.News().opened.empty()) co_return;
  // When several paths have opened, the camera goes only to the last.
  const MissionPath& path = *map_.News().opened.back();
  auto middle = map_.PlaceOf(path.Id(), "middle");
  if (!middle) co_return;
  co_await Seconds(BEFORE);
  Fly(*middle, FAR_ZOOM, FLIGHT);
  co_await Seconds(FLIGHT);
  SoundManager::PlayUI("horn");
  for (auto& cloud : map_.CloudsOver(path.Id())) {
    if (!cloud) continue;
    CloudView* view = cloud;
    Tweens::To(
        *view, [view] { return view->opacity; }, [view](float opacity) { view->opacity = opacity; }, 0, PARTING)
        .OnComplete([view] { view->object->Destroy(); });
    // Each cloud drifts outward by half its distance from the middle and rises by 1: one that
    // stands 4 to the side ends at 6.
    vec3 aside = view->object->Position() - *middle;
    Tweens::Move(*view->object, view->object->Position() + vec3(aside.x, 2, aside.z) * 0.5f, PARTING);
  }
  co_await Seconds(PARTING);
  // Goes by index, because the list may change during the waits and an iterator might not survive
  // that.
  for (size_t i = 0; i < map_.Chests().size(); ++i) {
    MapChest* chest = map_.Chests()[i];
    if (!chest || chest->path != &path || !chest->missionChest) continue;
    AppearAnimation(*chest->object);
    co_await Seconds(BETWEEN_CHESTS);
  }
}

// It turns once about itself as it grows.
void MapShow::AppearAnimation(Object& chest) {
  constexpr float SECONDS = 0.5f;
  // The start is fixed here and the end lies 360 degrees further, so the chest finishes in the
  // pose it had.
  const vec3 stands = chest.LocalEuler();
  chest.SetActive(true);
  Tweens::To(
      chest, [stands] { return stands; }, [&chest](vec3 euler) { chest.SetLocalEuler(euler); },
      stands + vec3(0, 360, 0), SECONDS)
      .Easing(Ease::InExpo);
  Tweens::Scale(chest, vec3(0), SECONDS).From().Easing(Ease::OutBounce);
  ParticleSystemManager::Instance()->Emit("dust", chest.Position());
  SoundManager::PlayUI("wood");
}

// What he says stays until the next press; the map goes on without waiting for it.
Routine MapShow::ShowBoss() {
  constexpr float FLIGHT = 2, BEFORE_HE_SPEAKS = 0.75f;
  constexpr double LONGEST_ARRIVAL = 3, AFTER_HIS_WORDS = 0.3;
  GameData& game = *CurrentGame::gameData;
  Ref<MapBossInfo> boss = map_.Boss();
  if (!boss || game.currentBossLevel == boss->Match()->GetName() || !FighterSurroundings::ActiveTutorialStage().empty())
    co_return;
  if (MapManager::lessonWaits && MapManager::lessonWaits()) co_return;  // two would speak at once
  // He may still be on his way; the Ref is tested again after each wait, as he can vanish
  // meanwhile.
  Wait arrival = Until([boss] { return !boss || !boss->IsExpected(); }, LONGEST_ARRIVAL);
  bool isThere = co_await arrival;
  if (!isThere) Log::Error("Timed out while generating world map bosses!");
  if (!boss || !boss->Model()) co_return;
  // Noted before the flight, so he counts as introduced even if the player leaves before he
  // speaks. Without a model this line isn't reached, and a later visit can try again.
  game.currentBossLevel = boss->Match()->GetName();
  SaveSoon();
  Fly(boss->bossAnchor->Position(), NEAR_ZOOM, FLIGHT);
  // He begins after 1.5 of the 2 seconds, while the camera is still arriving.
  co_await Seconds(FLIGHT * BEFORE_HE_SPEAKS);
  if (boss) boss->ShowDialog();
  co_await Seconds(AFTER_HIS_WORDS);
}

Routine MapShow::ShowNewChallenge(const RandomMatchSnapshot* challenge) {
  constexpr float MOVE_CAMERA_TIME_TO_NEW_CHALLENGE = 0.8f;
  RandomMapMission* place =
      challenge ? map_.SearchChallenge(challenge->pathTransformId, challenge->cityTransformId) : nullptr;
  if (!place) co_return;
  Fly(place->object->Position(), NEAR_ZOOM, MOVE_CAMERA_TIME_TO_NEW_CHALLENGE);
  co_await Longer(MOVE_CAMERA_TIME_TO_NEW_CHALLENGE);
  Appear(*place);
  co_await Seconds(0.7);
}

Routine MapShow::ShowNormalChallenges() {
  constexpr double BETWEEN = 0.15;  // together they would be one loud crash
  // A copy, so that the loop doesn't depend on the news staying unchanged while it sleeps.
  auto all = map_.News().challenges.normal;
  for (auto& challenge : all)
    if (auto* place = map_.SearchChallenge(challenge->pathTransformId, challenge->cityTransformId)) {
      Appear(*place);
      co_await Seconds(BETWEEN);
    }
  if (!all.empty()) co_await Seconds(0.5);
}

// It drops from the sky and grows on the way.
void MapShow::Appear(RandomMapMission& mission) {
  constexpr float SECONDS = 0.5f;
  Object& object = *mission.object;
  object.SetActive(true);
  // Read before the tween lifts the object, as the dust belongs where it lands.
  vec3 at = object.Position();
  Tweens::Move(object, at + vec3(0, 14, 0), SECONDS).From().Easing(Ease::InQuart).OnComplete([at] {
    ParticleSystemManager::Instance()->Emit("dust", at);
    SoundManager::PlayUI("wood");
  });
  Tweens::Scale(object, vec3(0), SECONDS).From().Easing(Ease::Linear);
  map_.OnPlacesChanged.Raise();
}
