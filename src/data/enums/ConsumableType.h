#pragma once
#include "engine/base/type.h"

// Flags: a set of kinds is their sum.
ENUM(ConsumableType, int32_t, HEALING = 1, TRAINING = 2, XP = 4, BOOSTER = 8)
