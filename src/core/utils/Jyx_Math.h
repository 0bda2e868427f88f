#pragma once
#include "engine/standard.h"

namespace Jyx::Math {
class Jyx_Math {
 public:
  static int GetFibonacci(int iteration);  // 0, 1, 1, 2, 3, 5
  // Points of a sunflower's spiral.
  static vec2 CalculatePhyllotaxis(float degree, float scale, int number);
  static std::vector<vec2> CalculatePhyllotaxisPath(float degree, float scale, int startNumber, int endNumber);
  static float NaNToZero(float n) { return std::isnan(n) ? 0 : n; }
  // The outcome that a draw of 0 to 1 falls on; -1 without any.
  static int WeightedRandomIndex(const std::vector<float>& weights, float randomValue01);
  static std::vector<float> Normalize(std::vector<float> values);  // to a sum of 1
};
}  // namespace Jyx::Math
