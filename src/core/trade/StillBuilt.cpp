/*
 * Explains that a building can't be used because builders are at it. On searches the active
 * upgrade tasks for a target with the given name key, WhyNotYet turns the find into a refusal, and
 * StillBuilt gives the caller's own refusal when there is no such task.
 */
#include "core/trade/StillBuilt.h"

#include "core/tasks/TaskManager.h"
#include "core/texts/VeltrinLocalization.h"

using Veltrin::TaskManaging::Status;
using Veltrin::TaskManaging::Task;
using Veltrin::TaskManaging::TaskManager;

std::optional<BuildersWork> BuildersWork::On(const std::string& nameKey) {
  // Holds the task with the least time left; of equal ones the earlier in the list stays.
  std::shared_ptr<Task> first;
  if (TaskManager::Instance && !nameKey.empty())
    for (auto& task : TaskManager::Instance->GetActiveTasks(TaskTypes::UPGRADE))
      if (task->IsActive() && task->target && task->target->GetNameKey() == nameKey &&
          (!first || task->GetRemainingTime() < first->GetRemainingTime()))
        first = task;
  if (!first) return {};
  std::string name = VeltrinLocalization::Get(nameKey);
  // Such a task only waits for the player's tap, so the name goes without a time.
  if (first->status == Status::WAITING_MANUAL_COMPLETE) return BuildersWork{name, true};
  return BuildersWork{VeltrinLocalization::Get("BUILDING_AND_TIME", {name, first->GetAutoFormatedDate()})};
}

// The building's text fills the gap in either message, and by now it may include the remaining
// time.
Refusal BuildersWork::WhyNotYet() const { return {isDone ? "BUILDING_IS_DONE" : "STILL_BEING_BUILT", {building}}; }

Refusal StillBuilt(const std::string& nameKey, Refusal otherwise) {
  auto work = BuildersWork::On(nameKey);
  return work ? work->WhyNotYet() : otherwise;
}
