#pragma once
#include "engine/sound/clip.h"

// The sounds and effects of one kind of gladiator in the arena, from assets/SoundAndFXContainers/Combat/. Effects are
// names of assets/effects; what is left out is not seen or heard.
class FXHitContainerCombat : public DataAsset {
 public:
  using Clips = std::vector<AssetRef<SoundClip>>;
  std::string particleHitFlesh, particleHitMetal, particleDoSkill, particleDead, particlePushDust, particleFallOrJump,
      particleHeavyHitFloor, particleHealing, particlesDodge;
  std::string bloodDead;  // a template with a BloodSplat
  std::string optionalEnterArenaParticles;
  AssetRef<SoundClip> optionalEnterArenaSound;
  float enterArenaParticlesDelay = 0;
  Clips soundFxFlesh, soundFxMetal, soundFxDamage, soundFxDeath, soundFxGrunt, soundFxJump, soundFxFall,
      soundFxAttackStart, soundFxPushedLoop, shout, taunt;
  AssetRef<SoundClip> soundHeavyHitFloor, skillScream;
  float weaponLength = 1.5f;  // from the fist to the tip
  DESCRIBED_CLASS(FXHitContainerCombat)

  static const AssetRef<SoundClip>& GetSoundClip(const Clips& list);  // any of them; silence out of an empty list
};
