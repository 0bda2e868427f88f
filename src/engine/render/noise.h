#pragma once
#include "engine/standard.h"

// Chance that depends on nothing but its argument, for looks made from files.
uint32_t Scramble(uint32_t x);
// Soft hills between 0 and 1, a unit apart; and several sizes of them on each other.
float SoftNoise(vec2 at);
float CloudNoise(vec2 at);
// The same between 0 and 1 on both axes with so many hills across, going on at its edges.
float TilingNoise(vec2 at, int hills, uint32_t seed);
