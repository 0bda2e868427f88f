/*
 * Bends a progress value by a chosen easing, and draws smooth lines through space. ApplyCurve
 * passes most kinds on to the tweens' Eased and works out the bounces and the smoothstep itself.
 * MakeSmoothCurve is separate and samples a Bézier curve whose control points are the given ones.
 */
#include "core/utils/CurveUtils.h"

#include "engine/world/tween.h"

namespace {
// Flatter at its end than the bounce of tweens.
float BounceOut(float t) {
  // Four parabolas that meet at 1, where the value touches its end. Between those touches it dips
  // to 0.7, 0.91 and 0.973, so a change to one piece must keep its values at the borders.
  if (t < 4 / 11.0f) return 7.5625f * t * t;
  if (t < 8 / 11.0f) return 9.075f * t * t - 9.9f * t + 3.4f;
  if (t < 0.9f) return 12.066482f * t * t - 19.635458f * t + 8.898061f;
  return 10.8f * t * t - 20.52f * t + 10.72f;
}
}  // namespace

float CurveUtils::ApplyCurve(CurveType curveType, float t) {
  switch (curveType) {
    case CurveType::kCubicIn:
      return Eased(Ease::InCubic, t);
    case CurveType::kCubicOut:
      return Eased(Ease::OutCubic, t);
    case CurveType::kCubicInOut:
      return Eased(Ease::InOutCubic, t);
    case CurveType::kSineIn:
      return Eased(Ease::InSine, t);
    case CurveType::kSineOut:
      return Eased(Ease::OutSine, t);
    case CurveType::kSineInOut:
      return Eased(Ease::InOutSine, t);
    case CurveType::kExpoIn:
      return Eased(Ease::InExpo, t);
    case CurveType::kExpoOut:
      return Eased(Ease::OutExpo, t);
    case CurveType::kExpoInOut:
      return Eased(Ease::InOutExpo, t);
    case CurveType::kBounceIn:
      // The same bounce mirrored in time and value.
      return 1 - BounceOut(1 - t);
    case CurveType::kBounceOut:
      return BounceOut(t);
    case CurveType::kBounceInOut:
      // Each half runs a whole bounce at double speed and half height: 0.25 gives 0.5 * (1 -
      // 0.71875), about 0.14, and 0.75 gives about 0.86.
      return t < 0.5f ? 0.5f * (1 - BounceOut(1 - 2 * t)) : 0.5f * BounceOut(2 * t - 1) + 0.5f;
    case CurveType::kSmoothstep:
      return t * t * (3 - 2 * t);
    // kNone ends up here and stays linear.
    default:
      return t;
  }
}

std::vector<vec3> Curver::MakeSmoothCurve(const std::vector<vec3>& arrayToCurve, float smoothness) {
  if (arrayToCurve.empty()) throw std::invalid_argument("a curve needs a point");
  // Smoothness is rounded and is at least 1: four points at 2.6 make 12.
  size_t count = arrayToCurve.size() * size_t(std::max(1.0f, std::nearbyint(smoothness)));
  std::vector<vec3> curve;
  for (size_t i = 0; i < count; ++i) {
    // Divided by count - 1, so that the last sample has t = 1 and hits the last point. A lone
    // sample would divide by 0.
    float t = count > 1 ? float(i) / float(count - 1) : 0;
    std::vector<vec3> points = arrayToCurve;
    // De Casteljau's scheme: each round mixes neighbours and leaves one point fewer, until the
    // first lies on the curve. At t = 0.5, 0, 10, 0 become 5, 5 and then 5. It overwrites its
    // points, hence the fresh copy per sample; the work grows with the cube of their number.
    for (size_t left = points.size() - 1; left > 0; --left)
      for (size_t k = 0; k < left; ++k) points[k] = glm::mix(points[k], points[k + 1], t);
    curve.push_back(points[0]);
  }
  return curve;
}
