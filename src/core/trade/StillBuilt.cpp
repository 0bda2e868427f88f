#include "core/trade/StillBuilt.h"

#include "core/tasks/TaskManager.h"
#include "core/texts/VeltrinLocalization.h"

using Veltrin::TaskManaging::Status;
using Veltrin::TaskManaging::Task;
using Veltrin::TaskManaging::TaskManager;

Refusal StillBuilt(const std::string& nameKey, Refusal otherwise) {
  std::shared_ptr<Task> first;  // to end: there may be several buildings of that name
  if (TaskManager::Instance && !nameKey.empty())
    for (auto& task : TaskManager::Instance->GetActiveTasks(TaskTypes::UPGRADE))
      if (task->IsActive() && task->target && task->target->GetNameKey() == nameKey &&
          (!first || task->GetRemainingTime() < first->GetRemainingTime()))
        first = task;
  if (!first) return otherwise;
  std::string name = VeltrinLocalization::Get(nameKey);
  if (first->status == Status::WAITING_MANUAL_COMPLETE) return {"BUILDING_IS_DONE", {name}};
  return {"STILL_BEING_BUILT", {VeltrinLocalization::Get("BUILDING_AND_TIME", {name, first->GetAutoFormatedDate()})}};
}
