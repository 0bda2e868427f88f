#pragma once
#include "engine/base/type.h"

// The weapon families that some skills favour.
ENUM(EquipableSubType, int32_t, NONE, SWORD, BLUNT, AXE)
