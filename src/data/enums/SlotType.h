#pragma once
#include "engine/base/type.h"

// Where an item is worn.
ENUM(SlotType, int32_t, Generic, Head, LeftWeapon, RightWeapon, Utility1, Utility2)
