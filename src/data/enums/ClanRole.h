#pragma once
#include "engine/base/type.h"

// None is a plain member.
ENUM(ClanRole, int32_t, None = -1, General = 0, ClanMaster = 1)
