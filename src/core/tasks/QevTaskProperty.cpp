#include "core/tasks/QevTaskProperty.h"

#include "core/sound/SoundManager.h"

DESCRIBE(QevTaskProperty) {
  type.Base<TaskProperties>();
  FIELDS(icon, audioClipWhenCompleted);
}

void QevTaskProperty::DoTaskAction(Veltrin::TaskManaging::Task&) { SoundManager::PlayUI(audioClipWhenCompleted); }
