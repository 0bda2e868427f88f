/*
 * Shows a key after a delay that grows with its index, so a row of keys appears one by one.
 */
#include "windows/matches/multi_chests/ChestKey.h"

#include "core/sound/SoundManager.h"

DESCRIBE(ChestKey) {
  type.Base<Component>();
  FIELDS(appearClip, consumeKey, appearParticles, vipMark);
}

void ChestKey::Appear(int index, bool isOfVIP, std::function<void()> callback) {
  constexpr float ONE_AFTER_THE_OTHER = 0.2f;
  vipMark->SetActive(isOfVIP);
  Rect& rect = *Get<Rect>();
  rect.alpha = 0;
  // Stops a wait from an earlier call. Index 3 then appears 0.6 seconds from now.
  appearSequence.Kill();
  appearSequence = Tweens::Wait(*this, ONE_AFTER_THE_OTHER * float(index), [this, &rect, callback] {
    SoundManager::PlayUI(appearClip);
    rect.alpha = 1;
    appearParticles->Play();
    if (callback) callback();
  });
}

void ChestKey::ConsumeKey() { SoundManager::PlayUI(consumeKey); }
