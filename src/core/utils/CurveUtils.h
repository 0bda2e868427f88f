#pragma once
#include "engine/base/type.h"

// Easing by kind, for values that no tween moves. Inputs are not clamped.
namespace CurveUtils {
ENUM(CurveType, int, kNone, kCubicIn, kCubicOut, kCubicInOut, kSineIn, kSineOut, kSineInOut, kExpoIn, kExpoOut,
     kExpoInOut, kBounceIn, kBounceOut, kBounceInOut, kSmoothstep)
float ApplyCurve(CurveType curveType, float t);
}  // namespace CurveUtils

namespace Curver {
// A smooth line from the first to the last point that bends towards those between; as many times more points.
std::vector<vec3> MakeSmoothCurve(const std::vector<vec3>& arrayToCurve, float smoothness);
}  // namespace Curver
