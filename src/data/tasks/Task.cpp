#include "data/tasks/Task.h"

namespace Veltrin::TaskManaging {
DESCRIBE(Task) {
  FIELDS(id, lengthInSeconds, creationDate, startDate, status, targetId, sourceId, propertyId, progress, autoComplete,
         type);
  type.NoneWhenEmpty({"sourceId", "propertyId"});
}
}  // namespace Veltrin::TaskManaging
