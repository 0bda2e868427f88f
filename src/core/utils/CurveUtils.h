#pragma once
#include "engine/base/type.h"

// Easing by kind, for values that no tween moves. Inputs are not clamped.
namespace CurveUtils {
ENUM(CurveType, int, kNone, kCubicIn, kCubicOut, kCubicInOut, kSineIn, kSineOut, kSineInOut, kExpoIn, kExpoOut,
     kExpoInOut, kBounceIn, kBounceOut, kBounceInOut, kSmoothstep)
float ApplyCurve(CurveType curveType, float t);

inline float Sinh(float t) { return std::sinh(t); }
inline float Cosh(float t) { return std::cosh(t); }
inline float Tanh(float t) { return std::tanh(t); }
inline double Tanh(double t) { return std::tanh(t); }
inline float Asinh(float t) { return std::asinh(t); }
inline float Acosh(float t) { return std::acosh(t); }
inline float Atanh(float t) { return std::atanh(t); }
inline double Atanh(double t) { return std::atanh(t); }
}  // namespace CurveUtils

namespace Curver {
// A smooth line from the first to the last point that bends towards those between; as many times more points.
std::vector<vec3> MakeSmoothCurve(const std::vector<vec3>& arrayToCurve, float smoothness);
}  // namespace Curver
