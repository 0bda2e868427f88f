#pragma once
#include "engine/standard.h"

// Figures as the player reads them.
std::string Grouped(int64_t number);        // 12,480: as counters and prices show amounts
std::string Signed(int64_t number);         // +1,250, -12, 0
std::string Percent(float fraction);        // 64%, halves to the even neighbour
std::string SignedPercent(float fraction);  // +8%, -22%
