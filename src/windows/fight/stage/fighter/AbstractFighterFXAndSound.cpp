/*
 * Gives a fighter's deeds and injuries their sounds, particles, blade trails, tints and camera
 * shakes. OnStart finds the fighter and its figure and hooks handlers into the events of the
 * animation clips and of the fighter; the feedback methods are called directly. Assets come
 * through Container, which is null without a stage and is tested before anything is read from it.
 * What lasts longer than a moment, such as a push, a tint or an effect at the head, is kept in
 * members and carried on by the frame methods. OnDisable takes the handlers off again.
 */
#include "windows/fight/stage/fighter/AbstractFighterFXAndSound.h"

#include "core/effects/ParticleSystemManager.h"
#include "core/sound/SoundManager.h"
#include "engine/world/world.h"
#include "rules/fight/conditions/ConditionController.h"
#include "rules/gladiators/models/FighterFigure.h"
#include "windows/fight/stage/ArenaStage.h"
#include "windows/fight/stage/camera/CameraNoiseAndShake.h"

DESCRIBE(AbstractFighterFXAndSound) {
  type.Base<Component>();
  FIELDS(fxContainer, defaultPitchMultiplier, damgeColorTint, recoverHealthColorTint);
}

namespace {
constexpr float FADE_SPEED = 3, FADED = 0.02f;
constexpr float DODGE_DUST = 0.2f;       // seconds after the dodge begins
constexpr float FAST_PUSH = 0.32f;       // squared way of a step at which a push is loudest
constexpr float FOLLOW_THROUGH = 0.14f;  // seconds in which a blade still draws its path after the hit
constexpr float LONGEST_SWING = 0.7f;
constexpr float HIPS = 1.5f;
const vec3 TOWARDS_VIEWER(0, 0, -0.7f);  // so that a body does not hide what comes out of it

// The nearest place that is no farther out than the outermost cells without a wall.
vec3 InsideWalls(const QevGrid& grid, vec3 place) {
  // Distances are measured from the world's origin along twelve directions, 30 degrees apart. If
  // the outermost open cell lies 6 out along one of them and the place 7.5, the place moves back
  // by 1.5. Height is untouched, and a place that is already inside comes back exactly equal,
  // which OnLateFrame relies on.
  constexpr int SIDES = 12;
  for (int i = 0; i < SIDES; ++i) {
    float angle = glm::two_pi<float>() * float(i) / SIDES, farthest = 0;
    vec3 out(std::cos(angle), 0, std::sin(angle));
    for (const QevGridCell* cell : grid.Cells())
      if (cell->celltype != CellTypes::WALL) farthest = std::max(farthest, glm::dot(cell->Position(), out));
    place -= out * std::max(0.0f, glm::dot(place, out) - farthest);
  }
  return place;
}

float AnyPitch() { return Random::Looks().Range(0.8f, 1.2f); }
}  // namespace

const FXHitContainerCombat* AbstractFighterFXAndSound::Container() const {
  return ArenaStage::Instance() ? fxContainer.Get() : nullptr;
}

void AbstractFighterFXAndSound::Sound(const AssetRef<SoundClip>& clip, float pitch) const {
  SoundManager::Instance()->Play3DSound(clip, object->Position(), SoundMangerAudiomixers::NORMAL, pitch);
}

void AbstractFighterFXAndSound::Particles(const std::string& effect, vec3 at, std::optional<vec3> direction) const {
  if (!effect.empty()) ParticleSystemManager::Instance()->Play(effect, at, direction);
}

// Unlike Particles, this hands the effect to the caller, who has to see to its end. An empty name
// gives null.
ParticleView* AbstractFighterFXAndSound::MakeParticles(const std::string& effect, vec3 at, Object* parent) {
  if (effect.empty()) return nullptr;
  Object& made = World::Get().Create(effect, parent);
  made.SetPosition(at);
  auto& view = made.Add<ParticleView>();
  view.effect = effect;
  view.Play();
  return &view;
}

void AbstractFighterFXAndSound::OnStart() {
  if (!ArenaStage::Instance()) return SetEnabled(false);
  fighter_ = Get<AbstractFighter>();
  figure_ = object->GetInChildren<FigureView>();
  if (!fighter_ || !fighter_->AnimationNotifier) return SetEnabled(false);
  // Hooked up before the figure is asked for, so that a fighter without one still has its sounds.
  ListenToClips();
  ListenToTheFighter();
  auto* fx = Container();
  if (!figure_ || !fx) return;
  for (bool left : {false, true}) {
    // The right hand gets a trail if the figure has something there, the left one only with
    // DUAL_WEAPON, whatever else it holds.
    if ((left ? figure_->left : figure_->right).empty() || (left && fighter_->type != FighterTypes::DUAL_WEAPON))
      continue;
    auto& trail = figure_->object->Add<BladeTrail>();
    // Off until AttackStarts. With a weapon of 1.5 the path reaches from 0.525 to 1.5, so the part
    // near the fist draws nothing.
    trail.isOn = false;
    trail.inLeftHand = left;
    trail.from = fx->weaponLength * 0.35f;
    trail.to = fx->weaponLength;
    trails_.push_back(trail);
    auto& weapon = figure_->object->Add<WeaponFXController>();
    weapon.inLeftHand = left;
    weapon.length = fx->weaponLength;
    weapons_.push_back(weapon);
  }
}

void AbstractFighterFXAndSound::ListenToClips() {
  // The first argument of each Add is the key by which OnDisable removes the handler, so an event
  // added here needs its removal there.
  AnimationNotifier& clips = *fighter_->AnimationNotifier;
  clips.OnHit.Add(this, [this] { EndTrailsAfter(FOLLOW_THROUGH); });
  clips.OnSkillHit.Add(this, [this] { EndTrailsAfter(FOLLOW_THROUGH); });
  clips.OnHitGround.Add(this, [this] { OnFallOrJump(false); });
  clips.OnDummyBlock.Add(this, [this] { OnHitBlocked(true); });
  clips.OnAttackStart.Add(this, [this](float option) { AttackStarts(option); });
  clips.OnHeavyHitFloor.Add(this, [this](float option) { HeavyHitFloor(option); });
  clips.OnShout.Add(this, [this](const std::string& clip) {
    // A clip named by the animation wins over a random one from the container's list.
    if (auto* fx = Container()) Voice(clip.empty() ? fx->GetSoundClip(fx->shout) : AssetRef<SoundClip>(clip));
  });
  clips.OnSkillScream.Add(this, [this] {
    if (auto* fx = Container()) Voice(fx->skillScream);
  });
  clips.OnSkillFx.Add(this, [this](const std::string& clip) { Voice(clip); });
  clips.OnDodge.Add(this, [this] {
    if (auto* fx = Container()) Voice(fx->GetSoundClip(fx->soundFxJump));
    DodgeParticles(DODGE_DUST);
  });
  clips.OnTaunt.Add(this, [this] {
    if (auto* fx = Container()) Voice(fx->GetSoundClip(fx->taunt));
  });
  clips.OnJump.Add(this, [this] { Jump(); });
  clips.OnWeaponFX.Add(this, [this] {
    for (auto& weapon : weapons_)
      if (weapon) weapon->DoColorAnim();
  });
}

void AbstractFighterFXAndSound::ListenToTheFighter() {
  fighter_->MyLifeModule->OnLifeChange.Add(this, &AbstractFighterFXAndSound::LifeChanged);
  fighter_->OnAttack.Add(this, &AbstractFighterFXAndSound::Attacked);
  fighter_->OnConditionMiss.Add(this, [this](const DamageConditionEntry& condition, bool byModifiers) {
    CombatFeedback::ShowInmuneLabel.Raise(*object, condition, byModifiers);
  });
  fighter_->OnConditionAdded.Add(this, &AbstractFighterFXAndSound::ConditionBegins);
}

// What a condition looks like, from its beginning to its end.
void AbstractFighterFXAndSound::ConditionBegins(ConditionController& condition, int) {
  const DamageCondition& kind = *condition.GetEntry().damageCondition;
  vec3 at = kind.particleAttachToHead ? Head() : Above(HIPS);
  Ref<ParticleView> seen = MakeParticles(kind.damageParticles, at, object);
  if (!seen) return;
  if (kind.particleAttachToHead) atHead_.push_back(seen);
  // Registered under the effect and not under this component, so OnDisable leaves it in place and
  // the effect still ends with its condition. The object outlives Stop by the longest life of a
  // particle, so that those already in the air can finish.
  condition.OnRemoved.Add(seen.Get(), [seen](ConditionController&) {
    seen->Stop();
    seen->object->Destroy(seen->LongestLife());
  });
}

void AbstractFighterFXAndSound::OnDisable() {
  if (!fighter_) return;
  AnimationNotifier& clips = *fighter_->AnimationNotifier;
  // These events carry no arguments and so share one type, which lets a single loop serve them;
  // those with arguments follow one by one.
  for (auto* event : {&clips.OnHit, &clips.OnSkillHit, &clips.OnHitGround, &clips.OnDummyBlock, &clips.OnSkillScream,
                      &clips.OnDodge, &clips.OnTaunt, &clips.OnJump, &clips.OnWeaponFX})
    event->RemoveAll(this);
  clips.OnAttackStart.RemoveAll(this);
  clips.OnHeavyHitFloor.RemoveAll(this);
  clips.OnShout.RemoveAll(this);
  clips.OnSkillFx.RemoveAll(this);
  fighter_->MyLifeModule->OnLifeChange.RemoveAll(this);
  fighter_->OnAttack.RemoveAll(this);
  fighter_->OnConditionMiss.RemoveAll(this);
  fighter_->OnConditionAdded.RemoveAll(this);
}

vec3 AbstractFighterFXAndSound::Above(float height) const {
  return (figure_ ? figure_->Ground() : object->Position()) + vec3(0, height, 0);
}

// Its middle, wherever his clip has it.
vec3 AbstractFighterFXAndSound::Head() const {
  return figure_ ? figure_->PlaceOf("Head", {0, 0.42f, 0}) : fighter_->GetHeadPoint(false);
}

void AbstractFighterFXAndSound::OnHit(float damage) {
  auto* fx = Container();
  // Damage of zero or less is passed over in silence; otherwise the damage sound comes on top of
  // the flesh sound and particles of OnDummyHit.
  if (!fx || damage <= 0) return;
  Sound(fx->GetSoundClip(fx->soundFxDamage), defaultPitchMultiplier);
  OnDummyHit();
}

void AbstractFighterFXAndSound::OnDummyHit() {
  auto* fx = Container();
  if (!fx) return;
  Sound(fx->GetSoundClip(fx->soundFxFlesh));
  Particles(fx->particleHitFlesh, Above(2) + TOWARDS_VIEWER, -object->Forward());
}

void AbstractFighterFXAndSound::OnHitBlocked(bool dummy) {
  auto* fx = Container();
  if (!fx) return;
  Sound(fx->GetSoundClip(fx->soundFxMetal));
  vec3 hips = figure_ ? figure_->PlaceOf("Hip") : Above(1.5f);
  Particles(fx->particleHitMetal, hips + vec3(0, 0.25f, 0) + object->Forward());
  // A block that comes from the clip's OnDummyBlock event ends with sound and sparks and leaves
  // the camera still.
  if (dummy) return;
  CameraNoiseAndShake::ShakeMain(0.15f, 25, vec3(0.1f));
}

void AbstractFighterFXAndSound::OnFallOrJump(bool jump) {
  auto* fx = Container();
  if (!fx) return;
  Particles(fx->particleFallOrJump, Above(0));
  Sound(fx->GetSoundClip(jump ? fx->soundFxJump : fx->soundFxFall));
}

void AbstractFighterFXAndSound::DeadFx(AttackTypes attackType) {
  auto* fx = Container();
  // This is called directly and not through a listener that OnDisable could remove, so it has to
  // test for itself whether the component is on.
  if (!fx || !IsEnabled()) return;
  if (auto* figure = object->GetInChildren<FighterFigure>(true)) figure->StopParticles();
  Voice(fx->GetSoundClip(fx->soundFxDeath));
  // A CLIFF death has its voice but leaves no blood.
  if (attackType == AttackTypes::CLIFF) return;
  // It has no parent, so the blood stays in its place even if the body is moved afterwards.
  if (ParticleView* blood = MakeParticles(fx->particleDead, Above(1.5f), nullptr)) {
    blood->object->SetRotation(object->Rotation());
    blood->object->Destroy(blood->LongestLife() + 1);
  }
  // The template's object goes after a second; the stains it has scattered by then are objects of
  // their own.
  if (const Object* stains = fx->bloodDead.empty() ? nullptr : Assets::Template(fx->bloodDead))
    World::Get().Instantiate(*stains, Above(0), object->Rotation()).Destroy(1);
}

void AbstractFighterFXAndSound::OnFighterAttack() {
  if (auto* fx = Container()) Voice(fx->GetSoundClip(fx->soundFxGrunt));
}

void AbstractFighterFXAndSound::DodgeParticles(float delay) {
  if (!Container()) return;
  After(delay, [this] {
    // The stage may be gone once the delay is over, so the container is asked for again.
    if (auto* fx = Container()) Particles(fx->particlesDodge, Above(1), -object->Forward());
  });
}

void AbstractFighterFXAndSound::OnSkill() {
  if (auto* fx = Container()) Particles(fx->particleDoSkill, object->Position());
}

void AbstractFighterFXAndSound::PlayEnterArenaFX() {
  auto* fx = Container();
  if (!fx || fx->optionalEnterArenaParticles.empty()) return;
  After(fx->enterArenaParticlesDelay, [this, fx] {
    // The name was found not to be empty above, so MakeParticles does not return null here.
    ParticleView* made = MakeParticles(fx->optionalEnterArenaParticles, object->Position(), nullptr);
    made->object->Destroy(made->LongestLife() + 1);
    Sound(fx->optionalEnterArenaSound);
  });
}

// The blades draw their path from the swing until they have landed, but for blows whose clips leave that out.
void AbstractFighterFXAndSound::AttackStarts(float option) {
  constexpr float WITHOUT_PATH = -1;
  auto* fx = Container();
  if (!fx) return;
  Sound(fx->GetSoundClip(fx->soundFxAttackStart), AnyPitch() * defaultPitchMultiplier);
  if (option == WITHOUT_PATH) return;
  // Makes the timers of earlier swings void. If a second swing starts 0.5 s after the first, the
  // first one's 0.7 s timer finds swing_ at 2 instead of 1 and leaves the trails on.
  ++swing_;
  for (auto& trail : trails_)
    if (trail) trail->isOn = true;
  // The upper limit for swings that report no hit. A hit within the first 0.56 s ends the trails
  // sooner, through its own timer of 0.14 s with the same swing number.
  EndTrailsAfter(LONGEST_SWING);
}

void AbstractFighterFXAndSound::EndTrailsAfter(float seconds) {
  After(seconds, [this, swing = swing_] {
    if (swing == swing_)
      for (auto& trail : trails_)
        if (trail) trail->isOn = false;
  });
}

void AbstractFighterFXAndSound::HeavyHitFloor(float option) {
  auto* fx = Container();
  if (!fx) return;
  Sound(fx->soundHeavyHitFloor, AnyPitch());
  vec3 at = object->Position();
  // Option 0 puts the effect under the weapon's tip, which is found weaponLength along the right
  // hand's own y axis and dropped to just above the floor. With other options, or without a
  // figure, it stays at the fighter's position.
  if (option == 0 && figure_) {
    vec3 tip = figure_->PlaceOf("R_Hand", {0, fx->weaponLength, 0});
    at = {tip.x, 0.01f, tip.z};
  }
  Particles(fx->particleHeavyHitFloor, at);
  CameraNoiseAndShake::ShakeMain(0.5f, 30, vec3(0.2f));
}

void AbstractFighterFXAndSound::Jump() {
  auto* fx = Container();
  if (!fx) return;
  Particles(fx->particleFallOrJump, object->Position());
  Voice(fx->GetSoundClip(fx->soundFxJump));
}

AttackResultPtr AbstractFighterFXAndSound::Attacked(AttackResultPtr result) {
  // The sign of successes does not matter: -5 shakes as hard as 5, while 4 stays light unless the
  // blow is critical or of type BACK.
  bool strong = std::abs(result->successes) > 4 || result->isCritic || result->attackType == AttackTypes::BACK;
  if (strong)
    CameraNoiseAndShake::ShakeMain(0.25f, 25, vec3(0.2f));
  else
    CameraNoiseAndShake::ShakeMain(0.15f, 20, vec3(0.1f));
  return result;
}

void AbstractFighterFXAndSound::TintFighter(Colour colour) {
  // May be called before OnStart has found the figure. It does not start a fade: if none is
  // running, the tint stays until a change of life replaces it.
  if (!figure_) figure_ = object->GetInChildren<FigureView>();
  if (figure_) figure_->tint = colour;
}

void AbstractFighterFXAndSound::LifeChanged(LifeModule&, float current, float previous, float health) {
  // An unchanged life counts as a loss and flashes in the damage colour. Only healing goes on to
  // particles and a label.
  bool heals = current > previous;
  TintFighter(heals ? recoverHealthColorTint : damgeColorTint);
  doColorAnim_ = true;
  if (figure_) FighterFigure::ShowWounds(*figure_, health);
  auto* fx = Container();
  if (!heals || !fx) return;
  Particles(fx->particleHealing, object->Position());
  CombatFeedback::ShowLifeLabel.Raise(*object, current - previous);
}

void AbstractFighterFXAndSound::TogglePushed(bool on) {
  auto* fx = Container();
  // The running push is ended before anything else, so that switching on twice does not leave two
  // loops and switching off works without a container.
  if (pushedParticles_) {
    pushedParticles_->Stop();
    pushedParticles_->object->Destroy(pushedParticles_->LongestLife());
    pushedParticles_ = nullptr;
  }
  if (pushLoopSound_) pushLoopSound_->Stop();
  pushLoopSound_ = nullptr;
  if (!on || !fx) return;
  pushedParticles_ = MakeParticles(fx->particlePushDust, Above(0.2f), object);
  pushLoopSound_ = SoundManager::Instance()->Play3DSound(fx->GetSoundClip(fx->soundFxPushedLoop), object->Position(),
                                                         SoundMangerAudiomixers::NORMAL, 1, true);
  // Without this the first StepPush would measure from where the previous push ended and could be
  // far too loud.
  lastPosition_ = object->Position();
}

// A fighter that slides fast is loud, one that has come to rest is silent.
void AbstractFighterFXAndSound::StepPush() {
  vec3 position = object->Position(), way = position - std::exchange(lastPosition_, position);
  // The squared way of one step sets the volume: 0.4 gives 0.16 / 0.32, which is half, and from
  // about 0.57 on it is full.
  pushLoopSound_->volume = std::clamp(glm::dot(way, way) / FAST_PUSH, 0.0f, 1.0f);
  pushLoopSound_->object->SetPosition(position);
}

// A push ends in the wall's cell, and the body would vanish in the stone: it is seen to hit it from inside.
void AbstractFighterFXAndSound::OnLateFrame() {
  bool isThrown = fighter_->IsIn(fighter_->pushedState) || fighter_->IsDead();
  if (!figure_ || (!isThrown && !isHeldBack_)) return;
  vec3 place = object->Position(), seen = InsideWalls(*fighter_->MyGrid, place);
  // Runs for one frame more after the body is no longer held back, so that the figure returns to
  // the object's true position.
  bool wasHeldBack = std::exchange(isHeldBack_, seen != place);
  if (isHeldBack_ || wasHeldBack) figure_->object->SetPosition(seen);
}

void AbstractFighterFXAndSound::OnFrame() {
  if (pushLoopSound_) StepPush();
  // Effects destroyed after their condition's end leave empty references, which must go before the
  // loop below uses them.
  std::erase_if(atHead_, [](auto& effect) { return !effect; });
  for (auto& effect : atHead_) effect->object->SetPosition(Head());
  if (!doColorAnim_ || !figure_) return;
  Colour& tint = figure_->tint;
  // Takes a share of the rest each frame, 6% with a step of 0.02 s, so the tint slows down and
  // would not quite reach zero. Once red and green are both below FADED it is cut to zero and the
  // fade ends; blue and alpha are not looked at.
  tint = tint.Mix({0, 0, 0, 0}, std::min(1.0f, Step() * FADE_SPEED));
  if (tint.r >= FADED || tint.g >= FADED) return;
  tint = {0, 0, 0, 0};
  doColorAnim_ = false;
}
