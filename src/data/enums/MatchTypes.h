#pragma once
#include "engine/base/type.h"

// Where a match comes from.
ENUM(MatchTypes, int32_t, CAMPAIGN, CHALLENGE, MULTIPLAYER, MULTIPLAYER_EVENT_CONFIG, PRIMUS, SINGLE_PLAYER_EVENT)
