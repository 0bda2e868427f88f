#pragma once
#include "core/tasks/TaskManager.h"

// The game's one task manager: statues are made in a sculptor's workshop only.
class QevTaskManager : public Veltrin::TaskManaging::TaskManager {
 public:
  DESCRIBED_CLASS(QevTaskManager)

 protected:
  bool IsTaskIntegrityOK(AbstractEntity* source, AbstractEntity* target, const Veltrin::TaskManaging::Task& task,
                         std::string& error) override;
};
