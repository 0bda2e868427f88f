#pragma once
#include "engine/base/type.h"

// Parts of a gladiator's looks that can be changed.
ENUM(BodyPartType, int32_t, None = -1, Hair, Tattoo, Beard, Skin, Armor)
