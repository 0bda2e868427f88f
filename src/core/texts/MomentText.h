#pragma once
#include "core/texts/VeltrinLocalization.h"
#include "engine/base/date.h"

// When something happened, by the player's own clock and as his language writes it.
inline std::string MomentText(DateTime utc) { return utc.ToLocal().Format(VeltrinLocalization::Get("FIGURE_MOMENT")); }
