#pragma once
#include "engine/base/date.h"

namespace Rivals {
constexpr int64_t BETWEEN_SEEDS = 1000;  // of a rival and of whoever comes in his place

// The points that each of them has at that moment of a season of the league.
std::vector<int64_t> ScoresAt(DateTime seasonStart, DateTime time);
}  // namespace Rivals
