#pragma once
#include "engine/base/type.h"

// How a blow came about or was met.
ENUM(AttackTypes, int32_t, NONE, NORMAL, BACK, COUNTER, SKILL, BLOCK, TRAP, WALL, DODGE, DAMAGE_CONDITION, CLIFF)
