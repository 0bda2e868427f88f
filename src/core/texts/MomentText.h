#pragma once
#include "core/texts/VeltrinLocalization.h"
#include "engine/base/date.h"

// When something happened, by the player's own clock and as his language writes it.
inline std::string MomentText(DateTime utc) { return utc.ToLocal().Format(VeltrinLocalization::Get("FIGURE_MOMENT")); }
// The same with the names of its day and month, to the second.
std::string FullMomentText(DateTime utc);
