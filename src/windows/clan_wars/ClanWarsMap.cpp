/*
 * Draws the land of a war: its arenas, the roads between them, the fires where both clans fight
 * hard and the effect for a fresh score. OnStart collects the arenas already placed in the scene,
 * and the manager's signals then run one Refresh over all of it. Who holds an arena isn't stored
 * here: each visual looks up its capture point by combatIndex when asked, and gets null without
 * war data, which leaves its looks as they are. Models, roads and fires are made once and
 * afterwards only recoloured, moved or stopped.
 */
#include "windows/clan_wars/ClanWarsMap.h"

#include "core/sound/SoundManager.h"
#include "engine/render/camera.h"
#include "engine/ui/words.h"
#include "engine/world/tween.h"
#include "engine/world/world.h"

DESCRIBE(ClanWarsCapturePointVisual) {
  type.Base<Component>();
  FIELDS(combatIndex);
}
DESCRIBE(ClanWarsCapturePointPath) { type.Base<Component>(); }
DESCRIBE(ClanWarsCombatHeat) { type.Base<Component>(); }
DESCRIBE(ClanWarsMap) { type.Base<Component>(); }

namespace {
const char* TeamColour(CapturePointOwner owner) {
  return owner == CapturePointOwner::MYTEAM ? "reach" : owner == CapturePointOwner::ENEMY ? "crimson" : "stone+1";
}

Object& AddChild(Object& parent, const char* name, vec3 at) {
  Object& child = World::Get().Create(name, &parent);
  child.SetLocalPosition(at);
  return child;
}
}  // namespace

// ---- An arena

ClanWarsCapturePoint* ClanWarsCapturePointVisual::GetCapturePoint() const {
  ClanWarsManager* wars = ClanWarsManager::Instance;
  return wars && wars->GetClanWarData() ? wars->ClanWarGraph().GetCapturePointSeenAt(combatIndex) : nullptr;
}

// The harder its fights, the larger it is.
void ClanWarsCapturePointVisual::Build(const ClanWarsCapturePoint& point) {
  // An arena counts as a base if it or its mirror image in the graph is marked as one, so both get
  // the tower. A missing mirror is allowed.
  const auto* mirrored = ClanWarsManager::Instance->ClanWarGraph().GetCapturePoint(point.GetMirroredGraphIndex());
  bool isBase = point.MyTeamOptions.isBase || (mirrored && mirrored->MyTeamOptions.isBase);
  MatchDifficulties difficulty = ClanWarsCapturePoint::GetDifficulty(point.MyTeamOptions.difficulty);
  // Being a base goes before difficulty: an epic base gets 0.9 and not 1.16, and below the smaller
  // ring of 2.5.
  float size = isBase                                  ? 0.9f
               : difficulty == MatchDifficulties::EPIC ? 1.16f
               : difficulty == MatchDifficulties::HARD ? 0.84f
                                                       : 0.74f;
  radius_ = difficulty == MatchDifficulties::EPIC && !isBase ? 3.1f : 2.5f;
  Object& building = AddChild(*object, "Building", vec3(0));
  building.SetLocalRotation(quat(vec3(0, glm::radians(180.0f), 0)));
  building.SetLocalScale(vec3(size));
  model_ = building.Add<ModelView>();
  model_->model = isBase ? "buildings/Tower" : "parts/colosseum";
  ring_ = AddChild(*object, "Ring", vec3(0, 0.03f, 0)).Add<FloorRing>();
  ring_->radius = radius_;
}

void ClanWarsCapturePointVisual::RefreshVisual() {
  const ClanWarsCapturePoint* point = GetCapturePoint();
  if (!point) return;
  // Built at the first refresh that finds a capture point, because model, size and ring depend on
  // its options. Later refreshes only change colours.
  if (!model_) Build(*point);
  std::string colour = TeamColour(point->Owner);
  model_->swaps = "team:" + colour + " roof:" + colour;
  ring_->colour = colour;
}

// ---- Roads

void ClanWarsCapturePointPath::ConfigurePath() {
  static const Colour MINE(0.21f, 0.72f, 0.84f), LEADS_ON(1, 0.84f, 0.37f), NEUTRAL(0.95f, 0.89f, 0.74f);
  const ClanWarsCapturePoint *a = pointA->GetCapturePoint(), *b = pointB->GetCapturePoint();
  if (!a || !b) return;
  // The two comparisons add up to 0, 1 or 2. A road between two enemy arenas gives 0 and looks as
  // neutral as one that nobody holds.
  int mine = (a->Owner == CapturePointOwner::MYTEAM) + (b->Owner == CapturePointOwner::MYTEAM);
  LineView& line = *Get<LineView>();
  line.from = line.to = mine == 2 ? MINE : mine == 1 ? LEADS_ON : NEUTRAL;
}

// ---- Fires

void ClanWarsCombatHeat::Refresh(const ClanWarsMap& map) {
  static const vec3 FROM_ITS_ARCHES(1.7f, 1.1f, -1.5f);
  const ClanWarsManager* wars = ClanWarsManager::Instance;
  std::vector<std::pair<float, const ClanWarsCapturePointVisual*>> hot;
  // Outside the fight the list stays empty, and the last loop then stops every fire. The smaller
  // heat decides who gets in, so 9 against 3 doesn't burn, while 4 against 4 does.
  if (wars && wars->GetState() == ClanWarState::InWar)
    for (auto& visual : map.VisualCapturePoints())
      if (auto* point = visual->GetCapturePoint())
        if (std::min(point->heat1, point->heat2) >= TEAM_HEAT_SUM_UMBRAL)
          hot.emplace_back(point->heat1 + point->heat2, visual);
  // Sorted by the sum of both heats, hottest first, as only the first four burn. The stable sort
  // keeps equal arenas in map order, so ties don't make the fires change places.
  std::stable_sort(hot.begin(), hot.end(), [](auto& a, auto& b) { return a.first > b.first; });
  while (arenaFightParticlesPool.size() < MAX_CAPTURE_POINTS_ON_FIRE) {
    auto& fire = AddChild(*object, "Fire", vec3(0)).Add<ParticleView>();
    fire.playsOnEnable = false;
    fire.effect = "war-fire";
    arenaFightParticlesPool.emplace_back(fire);
  }
  for (size_t i = 0; i < MAX_CAPTURE_POINTS_ON_FIRE; ++i) {
    ParticleView& fire = *arenaFightParticlesPool[i];
    if (i >= hot.size()) {
      fire.Stop();
      continue;
    }
    vec3 at = hot[i].second->object->Position() + FROM_ITS_ARCHES;
    // A fire already burning at the right place is left alone, or each refresh would start it
    // anew. Fires belong to ranks and not to arenas, so two arenas that swap ranks move both
    // fires.
    if (fire.IsPlaying() && fire.object->Position() == at) continue;
    fire.object->SetPosition(at);
    fire.Play();
  }
}

// ---- The map

void ClanWarsMap::OnStart() {
  Instance = this;
  // The camera's starting place is kept as the one LookAt returns to.
  if (const CameraView* camera = CameraView::Main()) home_ = camera->object->Position();
  for (auto* visual : object->GetAllInChildren<ClanWarsCapturePointVisual>(true)) {
    visualCapturePoints.emplace_back(visual);
    vec3 at = visual->object->Position();  // the player's side comes first, as in the score above
    // Mirrored before Initialize, because MakePaths writes the positions into the roads' points,
    // which aren't updated later.
    if (Language::IsRightToLeft()) visual->object->SetPosition({-at.x, at.y, at.z});
  }
  ClanWarsManager::OnRefresh.Add(this, &ClanWarsMap::Refresh);
  ClanWarsManager::OnCapturePointChanged.Add(this, [this](ClanWarsCapturePoint&) { Refresh(); });
  Initialize();
}

void ClanWarsMap::Initialize() {
  // Must come before MakePaths: it builds the arenas, and until then GetRadius gives the default
  // 2.5, so a road would run 0.6 into the ring of an epic arena with 3.1.
  Refresh();
  MakePaths();
}

void ClanWarsMap::Refresh() {
  for (auto& visual : visualCapturePoints) visual->RefreshVisual();
  for (auto& path : paths) path->ConfigurePath();
  object->GetOrAdd<ClanWarsCombatHeat>().Refresh(*this);
  ShowLatestScores();  // the server may have heard of the fight only now
}

ClanWarsCapturePointVisual* ClanWarsMap::GetCapturePointAtIndex(int combatIndex) const {
  for (auto& visual : visualCapturePoints)
    if (visual->combatIndex == combatIndex) return visual;
  return nullptr;
}

// From ring to ring, each once.
void ClanWarsMap::MakePaths() {
  constexpr float HEIGHT = 0.25f, WIDTH = 0.42f;
  const ClanWarsManager* wars = ClanWarsManager::Instance;
  if (!wars || !paths.empty()) return;
  for (auto& from : visualCapturePoints) {
    const ClanWarsCapturePoint* point = from->GetCapturePoint();
    if (!point) return;
    for (int neighbour : point->GetNeighbours()) {
      // Neighbours are given as graph indices but visuals are found by combatIndex, so each one is
      // translated through the graph.
      const ClanWarsCapturePoint* other = ClanWarsManager::Instance->ClanWarGraph().GetCapturePoint(neighbour);
      auto* to = other ? GetCapturePointAtIndex(other->MyTeamOptions.combatIndex) : nullptr;
      // Two arenas that name each other would give two roads. Only the one with the lower index
      // draws it: 3 to 7 is made at 3 and skipped at 7.
      if (!to || to->combatIndex < from->combatIndex) continue;
      vec3 a = from->object->Position(), b = to->object->Position(), way = glm::normalize(b - a);
      Object& road = AddChild(*object, "Path", vec3(0));
      LineView& line = road.Add<LineView>();
      line.width = WIDTH;
      // Each end is pulled in by its arena's radius. Between centres at x 0 and 10 with radii 2.5
      // and 3.1, the road runs from 2.5 to 6.9.
      line.points = {a + way * from->GetRadius() + vec3(0, HEIGHT, 0), b - way * to->GetRadius() + vec3(0, HEIGHT, 0)};
      auto& path = road.Add<ClanWarsCapturePointPath>();
      // Both ends must be set before ConfigurePath, which reads their owners.
      path.pointA = from, path.pointB = *to;
      path.ConfigurePath();
      paths.emplace_back(path);
    }
  }
}

// Where the player has just won something.
void ClanWarsMap::ShowLatestScores() {
  constexpr float LATEST_SCORE_FEEDBACK_DELAY = 1, LONGEST = 4;
  for (auto& visual : visualCapturePoints) {
    ClanWarsCapturePoint* point = visual->GetCapturePoint();
    if (!point || point->GetLatestScoreAndConsume(ClanWarsCapturePoint::SECONDS_TO_DISCARD_LATEST_SCORE_FEEDBACK, true,
                                                  false) == 0)
      continue;
    // The position is copied now, so the delayed effect doesn't need the visual any more.
    After(LATEST_SCORE_FEEDBACK_DELAY, [this, at = visual->object->Position()] {
      Object& place = AddChild(*object, "Score", vec3(0));
      place.SetPosition(at + vec3(0, 1, 0));
      place.Add<ParticleView>().effect = "treasure";
      SoundManager::PlayUI("coins");
      // Removes the effect 4 seconds after it appears, 5 after the refresh. The Ref is tested
      // because the object may be gone by then.
      After(LONGEST, [gone = Ref(&place)] {
        if (gone) gone->Destroy();
      });
    });
  }
}

void ClanWarsMap::LookAt(const ClanWarsCapturePointVisual* visual) {
  constexpr float SECONDS = 0.5f, BESIDE = 10.5f;  // from the middle of the screen to that of the free part
  CameraView* camera = CameraView::Main();
  if (!camera) return;
  vec3 to = home_;
  // Only x changes, so the camera glides sideways: for an arena at x 6 it goes to 16.5, or to -4.5
  // in a language read from right to left.
  if (visual) to.x = visual->object->Position().x + (Language::IsRightToLeft() ? -BESIDE : BESIDE);
  // Ends a glide still under way, so that two don't pull at the camera; the new one starts from
  // wherever it is.
  Tweens::Kill(*camera->object, false);
  Tweens::Move(*camera->object, to, SECONDS).Easing(Ease::InOutSine);
}
