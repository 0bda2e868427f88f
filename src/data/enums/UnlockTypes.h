#pragma once
#include "engine/base/type.h"

// What a gladiator gains on the way up.
ENUM(UnlockTypes, int32_t, UtilSlot, ArmorPart, Helmet, Aura, ActiveSkill1, ActiveSkill2, PassiveSkill1, PassiveSkill2,
     PassiveSkill3, RankUp)
