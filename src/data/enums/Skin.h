#pragma once
#include "engine/base/type.h"

// What an item is made of, as it looks.
ENUM(Skin, int32_t, NONE, WOOD, RUST, NORMAL, GOLD, SILVER, BRONZE, DAMASCUS, CHEAP)
