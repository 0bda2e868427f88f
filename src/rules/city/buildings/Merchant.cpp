#include "rules/city/buildings/Merchant.h"

#include "core/sound/SoundManager.h"
#include "engine/anim/animator.h"

DESCRIBE(Merchant) {
  type.Base<Building>();
  FIELDS(objectsToEnableWhenLocked, objectsToDisableWhenLocked, keeperName, keeperAnimationName);
}

void Merchant::ToggleObjectsToEnableWhenLocked(bool toggle) {
  if (!MeshTransform()) return;
  for (const std::string& name : objectsToEnableWhenLocked) {
    Object* part = MeshTransform()->Find(name);
    if (!part) continue;
    if (name == keeperName) keeper_ = *part;
    part->SetActive(toggle);
  }
  for (const std::string& name : objectsToDisableWhenLocked)
    if (Object* part = MeshTransform()->Find(name)) part->SetActive(!toggle);
}

void Merchant::KeeperAnimation() {
  if (!keeper_) return;
  keeper_->SetActive(true);
  if (auto* animator = keeper_->Get<Animator>()) animator->Play(keeperAnimationName);
  if (unlockBuildingSound) SoundManager::Instance()->Play2DSound(unlockBuildingSound, SoundMangerAudiomixers::UI);
}
