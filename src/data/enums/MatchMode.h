#pragma once
#include "engine/base/type.h"

// How a match or one stage of it is fought.
ENUM(MatchMode, int32_t, DEFAULT, ROUNDS, ROUNDS_SURVIVAL, ROUNDS_HORDE, CHAINED, RANDOM)
