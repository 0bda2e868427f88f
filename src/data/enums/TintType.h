#pragma once
#include "engine/base/type.h"

// Price classes of tints; None is -1.
ENUM(TintType, int32_t, None = -1, Basic, Medium, Premium, Skin)
