#pragma once
#include "engine/standard.h"

// Ways through the city on foot: along the roads where it can be, around whatever stands there.
namespace CityPaths {
// The corners of the way, the place itself last; straight there where no city is shown.
std::vector<vec3> Find(vec3 from, vec3 to);
bool IsFree(vec3 place);
bool IsGreen(vec2 place);  // meadow rather than road, as the land is painted
}  // namespace CityPaths
