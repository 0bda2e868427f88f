#pragma once
#include "engine/base/type.h"

// The classes of gladiators; ALL stands for every one of them.
ENUM(FighterTypes, int32_t, SWORD_SHIELD, DUAL_WEAPON, SPEAR, TWO_HANDED, ALL, HERO)
