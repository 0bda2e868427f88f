#pragma once
#include "core/sound/SoundManager.h"
#include "engine/anim/animator.h"
#include "engine/input/pointer.h"
#include "engine/render/particle_view.h"

// Tells what the clips of a chest say; it stands beside the animator.
class ChestAnimationNotifier : public Component {
 public:
  Event<> OnHitGround, OnIdleMove, OnChestOpened, OnChestShake;
  DESCRIBED_CLASS(ChestAnimationNotifier)

 private:
  void HitGroundEvent() { OnHitGround.Raise(); }
  void IdleMoveEvent() { OnIdleMove.Raise(); }
  void OpenChestEvent() { OnChestOpened.Raise(); }
  void ShakeChestEvent() { OnChestShake.Raise(); }
};

// A chest in the scene that a tap opens once it has landed. It gives nothing: whoever put it there hears when it stands
// open and shows what is in it. Taps reach it through a collider beside this component.
class ChestController : public Component, public PointerHandler {
 public:
  Event<ChestController&> OnChestOpened, OnChestCantBeOpened, OnChestCkicled, OnChestHitGround, OnChestShake;

  std::string hitParticles;
  AssetRef<SoundClip> hitSound, openSound, idleSound;
  std::string idleAnimationName = "BeforeOpenIdle";
  bool worldMapMode = false;  // has been there all along
  SoundMangerAudiomixers mixerToOutputSound = SoundMangerAudiomixers::NORMAL;
  bool openAutomatically = true;
  std::vector<Ref<Object>> disableWhenOpen;
  DESCRIBED_CLASS(ChestController)

  void Open();  // once
  void Shake();
  void ResetChest();
  void OpenAgain();
  void ShowOpen();  // as it stands when it has been open for long
  void ToggleCanBeOpened(bool on) { readyToBeOpened_ = on; }
  void SetChestOnMute(bool on) { muteChestSound = on; }
  bool IsAlreadyOpen() const { return isAlreadyOpen_; }
  bool IsOpening() const { return isOpening_; }
  bool ReadyToBeOpened() const { return readyToBeOpened_; }
  ::Animator* Animator() const { return animator_; }
  void OnPointerClick(const PointerEvent&) override { Tap(); }
  void Tap();

 protected:
  void OnCreate() override;
  void OnEnable() override;
  void OnDisable() override;

 private:
  void HandleHitGround();
  void HandleIdleMove();
  void HandleOpened();
  void HandleShake() { OnChestShake.Raise(*this); }
  void PlaySound(const AssetRef<SoundClip>& clip, float pitch = 1);

  Ref<ParticleView> openChestparticles;
  Ref<Object> plane;
  Ref<ChestAnimationNotifier> animationNotifier;
  Ref<::Animator> animator_;
  bool isAlreadyOpen_ = false, isOpening_ = false, readyToBeOpened_ = false;
  bool muteChestSound = false;
};
