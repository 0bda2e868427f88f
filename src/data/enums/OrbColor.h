/*
 * Colours of orbs; a fresh OrbDonation starts with NONE.
 */
#pragma once
#include "engine/base/type.h"

ENUM(OrbColor, int32_t, GREEN, ORANGE, BLUE, PINK, NONE)
