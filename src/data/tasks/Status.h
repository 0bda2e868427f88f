#pragma once
#include "engine/base/type.h"

namespace Veltrin::TaskManaging {
// COMPLETED, QUICK_COMPLETED and CANCELLED are requests that the task manager's next pass carries out.
ENUM(Status, int32_t, PROGRESS, COMPLETED, QUICK_COMPLETED, CANCELLED, PAUSED, FREEZED, WAITING_MANUAL_COMPLETE)
}  // namespace Veltrin::TaskManaging
