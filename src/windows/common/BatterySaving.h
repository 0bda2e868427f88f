#pragma once
#include "engine/base/type.h"

ENUM(FrameRateMode, int, None, Low, Med, High)

// Pictures a second: full while there is much to see, half while a window covers it.
namespace BatterySaving {
void SetMode(FrameRateMode mode);
FrameRateMode Mode();
}  // namespace BatterySaving
