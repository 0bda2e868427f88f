#pragma once
#include "data/tasks/Task.h"

namespace Veltrin::TaskManaging {
// The saved state of the task manager, tasks by id in order of insertion.
struct TaskManagerData {
  using Tasks = OrderedMap<std::string, std::shared_ptr<Task>>;
  Tasks activeTasks;     // every task not yet carried out
  Tasks completedTasks;  // kept in the save; nothing is added any more

  void RemoveActiveTask(const std::string& taskKey) { activeTasks.erase(taskKey); }
  void ClearActiveTasks() { activeTasks.clear(); }
  void ClearCompletedTasks() { completedTasks.clear(); }
  DESCRIBED(TaskManagerData)
};
}  // namespace Veltrin::TaskManaging

// The form in which a saved game keeps it, tied to an uploaded copy.
struct OnlineTaskManagerData : Veltrin::TaskManaging::TaskManagerData {
  std::string uploadId;
  std::string lastDeviceNameModifier;

  OnlineTaskManagerData() = default;
  explicit OnlineTaskManagerData(const TaskManagerData& plain) : TaskManagerData(plain) {}
  DESCRIBED(OnlineTaskManagerData)
};
