#pragma once
#include "engine/paint/painter.h"

// How far up each area has to go so that none covers another; the first stays where it is.
std::vector<float> LiftApart(const std::vector<Area>& wanted);
