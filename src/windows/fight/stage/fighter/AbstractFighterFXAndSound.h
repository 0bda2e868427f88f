/*
 * Declares the state behind a fighter's audible and visible reactions. The public overrides are
 * entry points for whoever reports to the fighter's feedback, while most private handlers are
 * hooked to events when the component starts. Both draw on the same asset container. Figure,
 * trails and weapon effects may be missing or go away, so they are held as references that are
 * tested before use.
 */
#pragma once
#include "engine/render/figure_view.h"
#include "engine/render/particle_view.h"
#include "engine/sound/source.h"
#include "rules/fight/AbstractFighter.h"
#include "windows/fight/stage/fighter/FXHitContainerCombat.h"
#include "windows/fight/stage/fighter/WeaponFXController.h"

// Turns what happens to one fighter into sounds, sparks, flashes, blade trails and shakes of the camera. Nobody hears
// or sees it in fights without a stage.
class AbstractFighterFXAndSound : public Component, public FighterFeedback {
 public:
  AssetRef<FXHitContainerCombat> fxContainer;
  float defaultPitchMultiplier = 1;  // of its voice
  Colour damgeColorTint{0.7f, 0, 0, 0};
  Colour recoverHealthColorTint{0, 0.7f, 0, 0};
  DESCRIBED_CLASS(AbstractFighterFXAndSound)

  void OnHit(float damage) override;
  void OnHitBlocked(bool dummy) override;
  void OnFallOrJump(bool jump) override;
  void DeadFx(AttackTypes attackType) override;
  void OnFighterAttack() override;
  void OnDummyHit() override;
  void DodgeParticles(float delay) override;
  void OnSkill() override;
  void TogglePushed(bool on) override;
  void PlayEnterArenaFX() override;
  void TintFighter(Colour colour);

 protected:
  void OnStart() override;
  void OnFrame() override;
  void OnLateFrame() override;
  void OnDisable() override;

 private:
  const FXHitContainerCombat* Container() const;  // none without a stage
  vec3 Above(float height) const;
  vec3 Head() const;
  void Sound(const AssetRef<SoundClip>& clip, float pitch = 1) const;
  void Voice(const AssetRef<SoundClip>& clip) const { Sound(clip, defaultPitchMultiplier); }
  void Particles(const std::string& effect, vec3 at, std::optional<vec3> direction = {}) const;
  ParticleView* MakeParticles(const std::string& effect, vec3 at, Object* parent);
  void ListenToClips();
  void ListenToTheFighter();
  void AttackStarts(float option);
  void EndTrailsAfter(float seconds);
  void HeavyHitFloor(float option);
  void Jump();
  void LifeChanged(LifeModule& life, float current, float previous, float share);
  AttackResultPtr Attacked(AttackResultPtr result);
  void ConditionBegins(ConditionController& condition, int);
  void StepPush();

  Ref<AbstractFighter> fighter_;
  Ref<FigureView> figure_;
  std::vector<Ref<BladeTrail>> trails_;
  std::vector<Ref<WeaponFXController>> weapons_;
  // Goes up with each swing that draws a path; a timer that holds an older number does nothing.
  int swing_ = 0;  // whose trails may end
  // Set by a change of life; OnFrame clears it once the tint has faded.
  bool doColorAnim_ = false;
  // Tells whether the figure was last shown away from the object's position and so still has to be
  // put back.
  bool isHeldBack_ = false;
  Ref<ParticleView> pushedParticles_;
  std::vector<Ref<ParticleView>> atHead_;  // of conditions: they move with it
  // Lives as long as a push, like pushedParticles_; TogglePushed ends and replaces the two
  // together.
  Ref<AudioSource> pushLoopSound_;
  // Where the last step of a push left the fighter, from which StepPush measures the next one.
  vec3 lastPosition_{0};
};
