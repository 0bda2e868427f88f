#pragma once
#include "engine/base/type.h"

// What a timed task does.
ENUM(TaskTypes, int32_t, UPGRADE, PRODUCTION, HEALING, TRAINING, HIRING, NONE, LEVELING_UP, TRAINING_LOSS,
     PRECONFIGURE_STATUE, BUILDING_STATUE)
