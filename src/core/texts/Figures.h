#pragma once
#include "engine/standard.h"

// 12,480: as counters and prices show amounts.
std::string Grouped(int64_t number);
