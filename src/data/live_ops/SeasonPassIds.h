/*
 * Numbers the seasons from 0 for BattlePass1, with None below them at -1.
 */
#pragma once
#include "engine/base/type.h"

ENUM(SeasonPassIds, int32_t, None = -1, BattlePass1, BattlePass2, BattlePass3, BattlePass4, BattlePass5, BattlePass6,
     BattlePass7, BattlePass8, BattlePass9, BattlePass10)
