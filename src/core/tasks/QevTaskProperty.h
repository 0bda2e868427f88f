#pragma once
#include "core/tasks/TaskProperties.h"
#include "engine/sound/clip.h"

// The game's kinds of tasks start from this one. Its action is the sound; derived ones call it first.
class QevTaskProperty : public Veltrin::TaskManaging::TaskProperties {
 public:
  std::string icon;
  AssetRef<SoundClip> audioClipWhenCompleted;

  void DoTaskAction(Veltrin::TaskManaging::Task& task) override;
  // Whether the target may start such a task at that level; the message says why not.
  virtual bool CanCreateTask(const AbstractEntity& target, int level, std::string& errorMsg) const = 0;
  DESCRIBED_CLASS(QevTaskProperty)
};
