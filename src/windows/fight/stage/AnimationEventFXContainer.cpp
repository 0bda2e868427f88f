/*
 * Finds the named anchor in a model, then emits every listed effect and plays every sound at its
 * position. If there is no such anchor, it logs an error and plays nothing.
 */
#include "windows/fight/stage/AnimationEventFXContainer.h"

#include "core/effects/ParticleSystemManager.h"
#include "core/sound/SoundManager.h"
#include "engine/base/log.h"

DESCRIBE(AnimationEventFXContainer) {
  type.Base<Component>();
  FIELDS(particles, sounds, anchorName);
}

Object* AnimationEventFXContainer::Find(Object& target, const std::string& name) {
  // An inactive object closes off its whole branch: an anchor below it is not found, even if
  // active itself.
  if (!target.IsActive()) return nullptr;
  if (target.name == name) return &target;
  for (Object* child : target.Children())
    if (Object* found = Find(*child, name)) return found;
  return nullptr;
}

void AnimationEventFXContainer::Play(Object& target) const {
  Object* anchor = Find(target, anchorName);
  if (!anchor) return Log::Error("[ERROR] Anchor {0} not found as child in {1}", anchorName, target.name);
  if (ParticleSystemManager* effects = ParticleSystemManager::Instance())
    for (const std::string& effect : particles) effects->Emit(effect, anchor->Position(), 0, anchor->Forward());
  for (const auto& sound : sounds)
    SoundManager::Instance()->Play3DSound(sound, anchor->Position(), SoundMangerAudiomixers::NORMAL);
}
