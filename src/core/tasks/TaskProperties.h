#pragma once
#include "data/tasks/Task.h"
#include "engine/files/assets.h"

namespace Veltrin::TaskManaging {
// What a kind of task does when it is done; saved tasks find it by its id.
class TaskProperties : public DataAsset {
 public:
  std::string id;
  const std::string& GetId() const { return id; }
  virtual void DoTaskAction(Task& task) = 0;
  DESCRIBED_CLASS(TaskProperties)
};
}  // namespace Veltrin::TaskManaging
