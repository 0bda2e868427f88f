/*
 * Sizes of orbs, rising from SMALL to BIG, then NONE.
 */
#pragma once
#include "engine/base/type.h"

ENUM(OrbSize, int32_t, SMALL, MEDIUM, BIG, NONE)
