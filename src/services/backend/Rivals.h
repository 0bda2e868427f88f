#pragma once
#include "engine/base/date.h"

namespace Rivals {
// The points that each of them has at that moment of a season of the league.
std::vector<int64_t> ScoresAt(DateTime seasonStart, DateTime time);
}  // namespace Rivals
