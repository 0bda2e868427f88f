/*
 * Names the saved fields of both task records; the online form takes over its base's and adds two.
 */
#include "data/tasks/TaskManagerData.h"

namespace Veltrin::TaskManaging {
DESCRIBE(TaskManagerData) { FIELDS(activeTasks, completedTasks); }
}  // namespace Veltrin::TaskManaging

DESCRIBE(OnlineTaskManagerData) {
  type.Base<Veltrin::TaskManaging::TaskManagerData>();
  FIELDS(uploadId, lastDeviceNameModifier);
}
