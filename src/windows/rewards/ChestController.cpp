/*
 * Runs a chest from landing to standing open, driven by its animation. The clips call the
 * notifier's operations by name, the notifier raises events, and the chest turns these into
 * sounds, particles and events of its own. A landing makes the chest ready, a tap then calls Open,
 * and the clip's later event leads to HandleOpened, which tells the listeners. Three flags carry
 * this state: ready, already open and still opening.
 */
#include "windows/rewards/ChestController.h"

#include "core/effects/ParticleSystemManager.h"
#include "core/scenes/QevSceneLoader.h"
#include "engine/base/random.h"
#include "engine/render/collider.h"

DESCRIBE(ChestAnimationNotifier) {
  type.Base<Component>();
  type.Operation("HitGroundEvent", &ChestAnimationNotifier::HitGroundEvent);
  type.Operation("IdleMoveEvent", &ChestAnimationNotifier::IdleMoveEvent);
  type.Operation("OpenChestEvent", &ChestAnimationNotifier::OpenChestEvent);
  type.Operation("ShakeChestEvent", &ChestAnimationNotifier::ShakeChestEvent);
}
DESCRIBE(ChestController) {
  type.Base<Component>();
  FIELDS(hitParticles, openChestparticles, hitSound, openSound, idleSound, idleAnimationName, animationNotifier, plane,
         worldMapMode, mixerToOutputSound, openAutomatically, disableWhenOpen);
}

namespace {
constexpr float QUIET_AFTER_LOADING = 1.75f;  // seconds in which a scene's own chests land unheard
}

void ChestController::OnCreate() {
  animator_ = object->GetInChildren<::Animator>(true);
  if (!openChestparticles) openChestparticles = object->GetInChildren<ParticleView>(true);
  if (!animationNotifier) animationNotifier = object->GetInChildren<ChestAnimationNotifier>(true);
  if (plane) plane->SetActive(false);
  if (openChestparticles) openChestparticles->object->SetActive(false);
  if (!worldMapMode) return;
  // Such a chest doesn't wait for a landing, so it can be tapped from the start.
  readyToBeOpened_ = true;
  if (!animator_) return;
  if (!idleAnimationName.empty()) animator_->Play(idleAnimationName, Random::Looks().Range(0.0f, 1.0f));
  animator_->SetBool("enableWait", true);
}

void ChestController::OnEnable() {
  if (!animationNotifier) return;
  animationNotifier->OnHitGround.Add(this, &ChestController::HandleHitGround);
  animationNotifier->OnIdleMove.Add(this, &ChestController::HandleIdleMove);
  animationNotifier->OnChestOpened.Add(this, &ChestController::HandleOpened);
  animationNotifier->OnChestShake.Add(this, &ChestController::HandleShake);
}
void ChestController::OnDisable() {
  if (!animationNotifier) return;
  animationNotifier->OnHitGround.Remove(this, &ChestController::HandleHitGround);
  animationNotifier->OnIdleMove.Remove(this, &ChestController::HandleIdleMove);
  animationNotifier->OnChestOpened.Remove(this, &ChestController::HandleOpened);
  animationNotifier->OnChestShake.Remove(this, &ChestController::HandleShake);
}

void ChestController::HandleHitGround() {
  // Only the sound depends on the time: a landing 1 second after loading is silent, one after 2
  // seconds is heard. Particles, readiness and the event come in both cases.
  if (!muteChestSound && QevSceneLoader::TimeSinceLastSceneLoad() > QUIET_AFTER_LOADING) SoundManager::PlayUI(hitSound);
  if (!hitParticles.empty()) ParticleSystemManager::Instance()->Emit(hitParticles, object->Position());
  readyToBeOpened_ = true;
  OnChestHitGround.Raise(*this);
}

void ChestController::HandleIdleMove() { PlaySound(idleSound); }

// The pitch counts only for sounds in the scene; those of the interface are played without it.
void ChestController::PlaySound(const AssetRef<SoundClip>& clip, float pitch) {
  if (muteChestSound) return;
  if (mixerToOutputSound == SoundMangerAudiomixers::UI)
    SoundManager::Instance()->Play2DSound(clip, mixerToOutputSound);
  else
    SoundManager::Instance()->Play3DSound(clip, object->Position(), mixerToOutputSound, pitch);
}

// Starts the opening but doesn't finish it: isOpening_ stays true until the clip reports back to
// HandleOpened. Readiness is checked in Tap, not here, so a direct call opens a chest that hasn't
// landed.
void ChestController::Open() {
  if (isAlreadyOpen_) return;
  isAlreadyOpen_ = isOpening_ = true;
  if (animator_) animator_->SetTrigger("Open");
  for (auto& hidden : disableWhenOpen)
    if (hidden) hidden->SetActive(false);
  bool isInInterface = mixerToOutputSound == SoundMangerAudiomixers::UI;
  PlaySound(isInInterface ? idleSound : openSound, Random::Looks().Range(0.9f, 1.1f));
  if (auto* collider = Get<Collider>()) collider->SetEnabled(false);
}

void ChestController::HandleOpened() {
  if (openChestparticles) {
    openChestparticles->object->SetActive(true);
    openChestparticles->Play();
  }
  if (plane) plane->SetActive(true);
  isOpening_ = false;
  OnChestOpened.Raise(*this);
}

// A closed chest ignores this.
void ChestController::Shake() {
  if (isAlreadyOpen_ && animator_) animator_->SetTrigger("Shake");
}

// Readiness is left alone, so a chest that has landed can be tapped again at once.
void ChestController::ResetChest() {
  isAlreadyOpen_ = isOpening_ = false;
  for (auto& hidden : disableWhenOpen)
    if (hidden) hidden->SetActive(true);
  if (auto* collider = Get<Collider>()) collider->SetEnabled(true);
  if (openChestparticles) openChestparticles->object->SetActive(false);
  if (!animator_) return;
  animator_->Restart();
  animator_->Play(idleAnimationName);
}

void ChestController::OpenAgain() {
  // Without the reset Open would return at once, as the chest counts as open.
  ResetChest();
  Open();
}

// Sets the end state without sound, particles or OnChestOpened, so listeners are not told of an
// opening.
void ChestController::ShowOpen() {
  isAlreadyOpen_ = true;
  if (animator_) animator_->Play("Opened");
}

void ChestController::Tap() {
  if (!readyToBeOpened_) return OnChestCantBeOpened.Raise(*this);
  if (isAlreadyOpen_ || !animator_) return;
  OnChestCkicled.Raise(*this);
  // Asked again because a listener of the event above may have opened the chest itself.
  if (openAutomatically && !isAlreadyOpen_) Open();
}
