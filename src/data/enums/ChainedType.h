#pragma once
#include "engine/base/type.h"

// The kinds of a live event's chained match.
ENUM(ChainedType, int32_t, CHAINED, SEASON, SURVIVAL, HORDE)
