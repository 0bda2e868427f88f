#pragma once
#include "engine/standard.h"

namespace Rivals {
// The points that each of them has so many days into a season of the league, the same in every season.
std::vector<int64_t> ScoresAfter(double days);
}  // namespace Rivals
