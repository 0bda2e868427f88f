/*
 * Plays the clip of a completed task as an interface sound, except while the player is a
 * spectator.
 */
#include "core/tasks/QevTaskProperty.h"

#include "core/sound/SoundManager.h"
#include "data/player/CurrentGame.h"

DESCRIBE(QevTaskProperty) {
  type.Base<TaskProperties>();
  FIELDS(icon, audioClipWhenCompleted);
}

void QevTaskProperty::DoTaskAction(Veltrin::TaskManaging::Task&) {
  if (!CurrentGame::isSpectator) SoundManager::PlayUI(audioClipWhenCompleted);
}
