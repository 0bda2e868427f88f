#pragma once
#include "engine/base/type.h"

// What kind of thing an equipable item is.
ENUM(EquipableType, int32_t, ONEHAND, SHIELD, TWOHANDS, DUAL, SPEAR, HELMET, UTIL1, UTIL2, SCRAP, NONE, FORGEWILDCARD)
