#pragma once
#include "engine/base/type.h"

// What a statue, a donation or a subscription improves.
ENUM(BonusTypes, int32_t, PRODUCTION, BUILD_TIME, HEALING_TRAINING_TIME, FIGHTER_STATS, PRODUCTION_GOLD,
     PRODUCTION_WOOD, PRODUCTION_STONE, PRODUCTION_IRON, HEALING_TRAINING_COST)
