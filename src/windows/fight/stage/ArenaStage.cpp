/*
 * Builds the arena's scenery and ties the match to camera, sound and effects. OnCreate places the
 * set, finds the camera in it and subscribes to the rules' events; from then on the match drives
 * the rest. StartIntro opens it, the camera follows its rounds, deaths and chests, and ShowResults
 * lines up the player's team and clears the others away. The static hooks StartIntro and ResetView
 * hold lambdas that use this stage or its camera, so OnDestroy has to release them.
 */
#include "windows/fight/stage/ArenaStage.h"

#include "core/effects/ParticleSystemManager.h"
#include "core/sound/SoundManager.h"
#include "engine/base/log.h"
#include "engine/world/tween.h"
#include "rules/events/LiveEventManager.h"
#include "rules/fight/TrapController.h"
#include "rules/matches/ArenaFight.h"
#include "rules/matches/definitions/CampaignMatch.h"
#include "windows/fight/stage/BattleArenaSounds.h"
#include "windows/fight/stage/camera/CombatDebugCamera.h"
#include "windows/fight/stage/intros/MatchIntro.h"

DESCRIBE(ArenaStage) {
  type.Base<Component>();
  FIELDS(set, fighterPositionLeftAnchorTag, fighterPositionRightAnchorTag);
}

namespace {
Ref<ArenaStage> instance;

// An empty name stays empty instead of turning into the bare folder.
AssetRef<SoundClip> SoundNamed(const std::string& name) { return name.empty() ? "" : "sounds/" + name; }
}  // namespace

ArenaStage* ArenaStage::Instance() { return instance; }

void ArenaStage::OnCreate() {
  const Object* original = ArenaFight::IsOpeningArena() ? nullptr : Assets::Template(set);
  // Without a set this stage does not become the instance and hooks up nothing.
  if (!original) return;
  instance = this;
  World::Get().Instantiate(*original, object);
  // The camera comes with the set, so it can be found only once the copy stands below this object.
  camera_ = object->GetInChildren<CombatDebugCamera>(true);
  CombatStates::IntroState::StartIntro = [this] { return StartIntro(); };
  PlayWhatTheRulesAskFor();
  if (CombatManager::Instance) FollowTheMatch(*CombatManager::Instance);
}

void ArenaStage::OnDestroy() {
  // If another stage has become the instance since, the hooks are its own and have to stay.
  if (instance.GetEvenIfEnded() != this) return;
  CombatStates::IntroState::StartIntro = nullptr;
  CombatStates::NextRoundState::ResetView = nullptr;
}

void ArenaStage::PlayWhatTheRulesAskFor() {
  CombatFeedback::PlaySound.Add(this, [](const std::string& name) { SoundManager::PlayUI(SoundNamed(name)); });
  CombatFeedback::SoundAt.Add(this, [](const std::string& name, vec3 at) {
    SoundManager::Instance()->Play3DSound(SoundNamed(name), at, SoundMangerAudiomixers::NORMAL);
  });
  CombatFeedback::Effect.Add(this, &ArenaStage::PlayEffect);
  CombatFeedback::EffectTowards.Add(this, [](const std::string& name, vec3 from, vec3 direction) {
    if (!name.empty()) ParticleSystemManager::Instance()->Play(name, from, direction);
  });
}

// The manager's one instance would be seen at the last place alone when a skill heals or strikes several at once.
void ArenaStage::PlayEffect(const std::string& name, vec3 at) {
  if (name.empty()) return;
  auto& [step, places] = effectsPlayed_[name];
  // The first call in a new step forgets the places of the step before. They are kept by effect
  // name, so different effects may share a place, while a repeat of the same one there is skipped.
  if (std::exchange(step, GetClock().steps) != GetClock().steps) places.clear();
  if (std::ranges::count(places, at)) return;
  places.push_back(at);
  // When three fighters are healed in one step, the first effect goes through the manager, and the
  // second and third each get an object of their own.
  if (places.size() == 1) return ParticleSystemManager::Instance()->Play(name, at);
  auto effect = Effect::Load(name);
  if (!effect) return;
  Object& another = World::Get().Create(name, object);
  another.SetPosition(at);
  auto& view = another.Add<ParticleView>();
  view.effect = name;
  view.Play();
  // Long enough for a particle born at the very end of the effect to live out its life.
  another.Destroy(effect->length + effect->LongestLife());
}

void ArenaStage::FollowTheMatch(CombatManager& combat) {
  // All that follows depends on the camera, even the listening for results.
  if (!camera_) return;
  CombatDebugCamera* camera = camera_;
  CombatManager::OnCombatStarted.Add(this, [camera](CombatManager&) { camera->GoToCombat(); });
  combat.Arena.OnMemorableDeath.Add(this, [camera](AbstractFighter& attacker, AbstractFighter& target) {
    camera->combatState.MemorableDeathCamera(attacker, target);
  });
  // After the last death of a round it stands still.
  combat.Fsm->OnStateChange.Add(this, [camera, rest = &combat.lastDeathState](FSM::FSMState*, FSM::FSMState* now) {
    camera->Fsm().SetEnabled(now != rest);
  });
  CombatStates::NextRoundState::ResetView = [camera] { return camera->ResetForNewRound(); };
  combat.Arena.OnShowingResults.Add(this, [this] { ShowResults(); });
  combat.OnShowingChest.Add(this, [camera] { camera->GoToShowingChestState(false); });
  combat.OnShowingMultiChests.Add(this, [this, camera] {
    camera->GoToShowingChestState(true);
    // The view from above would cut them in half, behind what has been won.
    Tweens::Wait(*this, camera->showingChestState.animationTime, [] {
      // The match may be gone by the time the wait is over.
      if (!CombatManager::Instance) return;
      for (AbstractFighter* f : CombatManager::Instance->GetFighters(true, nullptr, true, false))
        f->ToDissapearState(true);
    });
  });
}

// For the feast that a live event keeps.
void ArenaStage::Decorate(const MatchSnapshot& match) {
  auto event = LiveEventManager::ThereIsAnActiveLiveEvent() ? LiveEventManager::Current() : nullptr;
  // A live event decorates only its own matches, so the ids have to agree.
  if (!event || event->GetEventDataID() != match.liveEventId) return;
  std::string path = LiveEventManager::Instance->GetCombatDecorationPrefabPath();
  if (path.empty()) return;
  if (const Object* decoration = Assets::Exists(path) ? Assets::Template(path) : nullptr)
    World::Get().Instantiate(*decoration, object);
  else
    Log::Error("[ERROR] Can't found event decoration in path: {0} event name {1}", path, event->m_titleKey);
}

// A match without an intro of its own begins with the arena's fanfare and a drop into the view.
float ArenaStage::StartIntro() {
  CombatManager& combat = *CombatManager::Instance;
  Decorate(*combat.Arena.MatchSnapshot);
  if (combat.Arena.MatchSnapshot->type == MatchTypes::MULTIPLAYER_EVENT_CONFIG && BattleArenaSounds::Instance)
    BattleArenaSounds::Instance->StopCrowd();
  auto* mission = dynamic_cast<CampaignMatch*>(combat.Match);
  const Object* own = mission && !mission->intro.empty() ? Assets::Template("ArenaIntros/" + mission->intro) : nullptr;
  // Set to null for a match without its own intro, so that an earlier one is not used again; the
  // choice between jingle and intro below rests on it.
  intro_ = own ? World::Get().Instantiate(*own).Get<MatchIntro>() : nullptr;
  if (!intro_ && combat.Match && BattleArenaSounds::Instance) BattleArenaSounds::Instance->PlayArenaJingle();
  if (!camera_) return 0;
  float length = camera_->StartIntro(intro_);
  if (!intro_) return length;
  // Subscribed before InitializeIntro, so that even an intro that ends at once is heard.
  intro_->OnIntroEnds.Add(this, [this] {
    CombatManager& combat = *CombatManager::Instance;
    camera_->Fsm().ChangeState(&camera_->chooseFightersState);
    // The match passes through idle in either case, which is also where TacticViewController is
    // switched on; an intro with startCombatWhenEnds then goes straight on to the fight.
    combat.Fsm->ChangeState(&combat.idleState);
    if (intro_ && intro_->startCombatWhenEnds) combat.StartCombat();
  });
  intro_->InitializeIntro();
  return std::numeric_limits<float>::infinity();  // until it has ended
}

void ArenaStage::ShowResults() {
  CombatManager& combat = *CombatManager::Instance;
  if (camera_) camera_->GoToShowingResultsState();
  LineUp(combat);
  ClearTheArena(combat);
  combat.CombatTimeController->GuaranteeNormalTimeAndBlock();
}

void ArenaStage::LineUp(CombatManager& combat) {
  Object* left = World::Get().FindByTag(fighterPositionLeftAnchorTag);
  Object* right = World::Get().FindByTag(fighterPositionRightAnchorTag);
  if (!left || !right) return Log::Error("[ERROR] We need anchors in the scene to execute FinishState");
  const MatchResult* result = combat.MatchResults.get();
  if (!result || result->roundResults.empty()) return;
  const bool isAttacker = combat.PlayerIsAttacker();
  const MatchPlayerInfo& side = *combat.Arena.MatchSnapshot->Side(isAttacker);
  const std::string& me = side.id;
  CombatManager::Fighters team;
  for (auto& [id, entry] : result->roundResults.back().ResultsOf(me))
    if (AbstractFighter* fighter = combat.GetFighter(id, true)) team.push_back(fighter);
  // Fighters whose objects are inactive cannot be lined up. If this empties the team, the fallback
  // below takes over.
  std::erase_if(team, [](AbstractFighter* fighter) { return !fighter->object->IsActive(); });
  // Whoever gives up before a round has none of his own in its results: then those who were to fight, or, where the
  // sand has taken them all, who fell before.
  if (team.empty()) {
    auto all = result->GetMergeRoundsFighterResults(me);  // in the order of their cards
    team = combat.GetFighters(true, nullptr, true, false);
    // Sorts by position in the merged results. A fighter who is missing there gets the distance to
    // the end and so comes last, and equals keep their order.
    std::ranges::stable_sort(
        team, {}, [&](auto* fighter) { return std::distance(all.begin(), all.find(fighter->GetFighterId())); });
    if (team.empty())
      for (auto& [id, entry] : all)
        if (auto data = side.GetFighter(id))
          if (auto* fighter = combat.InstantiateAndInitializeFighter(*data, left->Position(), left->Rotation(), 1,
                                                                     isAttacker, 1, false))
            team.push_back(fighter);
  }
  // Splits the line between the anchors into one part more than there are fighters: with anchors
  // at 0 and 8, three of them stand at 2, 4 and 6, never on an anchor. The extra part also avoids
  // a division by zero for an empty team.
  vec3 step = (right->Position() - left->Position()) / float(team.size() + 1), place = left->Position();
  bool hasWon = result->IsWinner(me);
  for (AbstractFighter* fighter : team) fighter->ToShowingResults(hasWon, place += step, left->Rotation());
  if (!hasWon) LookAtTheKneeling();
}

// Moves the camera's look-at anchor down from where it is rather than to a fixed height, so a
// second call would lower it again.
void ArenaStage::LookAtTheKneeling() {
  constexpr float LOWER = 1;
  Object* seen = camera_ ? World::Get().FindByTag(camera_->showingResultsState.cameraLookAtAnchorTag) : nullptr;
  if (seen) seen->SetPosition(seen->Position() - vec3(0, LOWER, 0));
}

void ArenaStage::ClearTheArena(CombatManager& combat) {
  for (AbstractFighter* f : combat.GetFighters(false, nullptr, true, false)) f->ToDissapearState(true);
  for (TrapController* trap : World::Get().FindAll<TrapController>()) {
    // Stopped while its object is still active, and only then switched off.
    trap->StopAndHideTrap(true);
    trap->object->SetActive(false);  // the victors, and the chests after them, stand on plain ground
  }
}
