#pragma once
#include "engine/paint/painter.h"

// How far up each area has to go so that none covers another; the first stays where it is. Where that would lead over
// the top, it goes down instead.
std::vector<float> LiftApart(const std::vector<Area>& wanted, float top = std::numeric_limits<float>::lowest());
