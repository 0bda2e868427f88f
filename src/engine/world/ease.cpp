/*
 * Computes the eased value for a progress from 0 to 1. In gives the accelerating form of a curve,
 * and Eased derives the other forms by mirroring it.
 */
#include "engine/base/numbers.h"
#include "engine/world/tween.h"

namespace {
constexpr float OVERSHOOT = 1.70158f;

// Four parabolas that meet at 1. For t = 0.5 the second applies: 7.5625 * (0.5 - 0.5455)² + 0.75 =
// 0.7656.
float Bounce(float t) {
  constexpr float n = 7.5625f, d = 2.75f;
  if (t < 1 / d) return n * t * t;
  if (t < 2 / d) return t -= 1.5f / d, n * t * t + 0.75f;
  if (t < 2.5f / d) return t -= 2.25f / d, n * t * t + 0.9375f;
  return t -= 2.625f / d, n * t * t + 0.984375f;
}

// The accelerating form of each curve, in the order of the enumeration; the other two are its mirrors.
float In(int curve, float t) {
  switch (curve) {
    case 0:
      return 1 - std::cos(t * PI / 2);
    case 1:
      return t * t;
    case 2:
      return t * t * t;
    case 3:
      return t * t * t * t;
    case 4:
      return t * t * t * t * t;
    case 5:
      return std::exp2(10 * (t - 1));
    case 6:
      // Below 0 until t is about 0.63, which is the swing backwards.
      return t * t * ((OVERSHOOT + 1) * t - OVERSHOOT);
    case 7:
      return -std::exp2(10 * (t - 1)) * std::sin((t - 1.075f) * 2 * PI / 0.3f);
    case 8:
      return 1 - Bounce(1 - t);
    default:
      return 1 - std::sqrt(1 - t * t);
  }
}
}  // namespace

float Eased(Ease ease, float t) {
  // Exact ends: the curves with exp2 do not reach 0 by themselves.
  if (t <= 0) return 0;
  if (t >= 1) return 1;
  if (ease == Ease::Linear) return t;
  // Three forms per curve follow Linear: 5 gives curve 4 / 3 = 1 and form 4 % 3 = 1, the slowing
  // square.
  int curve = (int(ease) - 1) / 3;
  switch ((int(ease) - 1) % 3) {
    case 0:
      return In(curve, t);
    case 1:
      return 1 - In(curve, 1 - t);
    default:
      // Two half-sized copies: the square gives 0.125 at 0.25 and 0.875 at 0.75.
      return t < 0.5f ? In(curve, 2 * t) / 2 : 1 - In(curve, 2 - 2 * t) / 2;
  }
}
