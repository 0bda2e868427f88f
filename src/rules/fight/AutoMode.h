#pragma once
#include "engine/base/type.h"

// Who decides for a fighter. The last two are settings of a match, never of one state.
ENUM(AUTO_MODE, int, DEFINED_BY_STATE, MANUAL, SEMI_AUTO, FULL_AUTO, PLAYER_MANUAL, NONE)

// Whether a state may act on what it has chosen. Modes without a rule of their own act at once.
bool MayAct(AUTO_MODE mode, bool chosen);
