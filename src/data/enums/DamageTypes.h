#pragma once
#include "engine/base/type.h"

// Conditions that a fighter can suffer from.
ENUM(DamageTypes, int32_t, FIRE, ICE, POISON, BLEED, STUN, CRIPPLE, BLIND, ARMOR_BREAK, LIFE_ON_HIT, NONE, CONFUSION)
