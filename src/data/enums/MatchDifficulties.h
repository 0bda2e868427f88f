#pragma once
#include "engine/base/type.h"

// A win earns the number of its difficulty plus one as stars.
ENUM(MatchDifficulties, int32_t, NORMAL, HARD, EPIC, NONE)
