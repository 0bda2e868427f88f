/*
 * Describes the fields of the combat sound and effect container and picks a clip at random from
 * one of its lists.
 */
#include "windows/fight/stage/fighter/FXHitContainerCombat.h"

#include "engine/base/random.h"

DESCRIBE(FXHitContainerCombat) {
  type.Base<DataAsset>();
  FIELDS(particleHitFlesh, particleHitMetal, particleDoSkill, particleDead, particlePushDust, particleFallOrJump,
         particleHeavyHitFloor, particleHealing, particlesDodge, bloodDead, optionalEnterArenaParticles,
         optionalEnterArenaSound, enterArenaParticlesDelay);
  FIELDS(soundFxFlesh, soundFxMetal, soundFxDamage, soundFxDeath, soundFxGrunt, soundFxJump, soundFxFall,
         soundFxAttackStart, soundFxPushedLoop, shout, taunt, soundHeavyHitFloor, skillScream, weaponLength);
}

const AssetRef<SoundClip>& FXHitContainerCombat::GetSoundClip(const Clips& list) {
  // Static, because the function returns a reference, which must stay valid after the call when
  // the list is empty.
  static const AssetRef<SoundClip> SILENCE_ITSELF;
  return list.empty() ? SILENCE_ITSELF : Random::Looks().Pick(list);
}
