/*
 * Kinds of booster; an ActiveBoosterData carries one, HEALING by default.
 */
#pragma once
#include "engine/base/type.h"

ENUM(BoosterType, int32_t, HEALING, TRAINING, XP)
