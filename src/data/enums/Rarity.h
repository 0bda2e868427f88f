#pragma once
#include "engine/base/type.h"

// From common to legendary.
ENUM(Rarity, int32_t, R1, R2, R3, R4, R5, NONE)
