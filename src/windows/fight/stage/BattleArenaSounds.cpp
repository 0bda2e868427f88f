/*
 * Silences the crowd by switching off the whole object that carries it, and plays the opening
 * fanfare as a sound without a place.
 */
#include "windows/fight/stage/BattleArenaSounds.h"

#include "core/sound/SoundManager.h"

DESCRIBE(BattleArenaSounds) {
  type.Base<Component>();
  FIELDS(crowd, enterJingle);
}

void BattleArenaSounds::StopCrowd() {
  if (crowd) crowd->object->SetActive(false);
}

void BattleArenaSounds::PlayArenaJingle() {
  SoundManager::Instance()->Play2DSound(enterJingle, SoundMangerAudiomixers::JINGLE);
}
