/*
 * Describes a task's properties for the engine: a DataAsset's own fields and the id.
 */
#include "core/tasks/TaskProperties.h"

namespace Veltrin::TaskManaging {
DESCRIBE(TaskProperties) {
  type.Base<DataAsset>();
  FIELDS(id);
}
}  // namespace Veltrin::TaskManaging
