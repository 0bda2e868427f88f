/*
 * Shows a boss's name by shrinking it from double size to its normal scale, with a sound on
 * landing.
 */
#include "windows/fight/banners/BossPresentation.h"

#include "core/sound/SoundManager.h"

DESCRIBE(BossPresentation) {
  type.Base<Component>();
  FIELDS(animationTime, easeType, soundClip, bossName);
}

void BossPresentation::Open(const std::string& name) {
  object->SetActive(true);
  bossName->text = name;
  // End a running tween before the scale is read: that scale becomes the new target.
  Tweens::Kill(*object, true);
  vec3 scale = object->LocalScale();
  object->SetLocalScale(scale * 2.0f);
  Tweens::Scale(*object, scale, animationTime).Easing(easeType).OnComplete([this] { SoundManager::PlayUI(soundClip); });
}
