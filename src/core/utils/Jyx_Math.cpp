/*
 * Small number helpers without state: Fibonacci numbers, spiral points, weighted draws and scaling
 * to a sum.
 */
#include "core/utils/Jyx_Math.h"

#include <numeric>

namespace Jyx::Math {
int Jyx_Math::GetFibonacci(int iteration) {
  // Unsigned, so that overflow wraps instead of being undefined. Results fit an int up to
  // iteration 46.
  uint32_t current = 0, next = 1;
  for (int i = 0; i < iteration; ++i) current = std::exchange(next, current + next);
  return int(current);
}

vec2 Jyx_Math::CalculatePhyllotaxis(float degree, float scale, int number) {
  // The root keeps the points evenly dense as the spiral grows: number 4 at scale 2 lies at radius
  // 4.
  float angle = glm::radians(degree) * float(number), radius = scale * std::sqrt(float(number));
  return {radius * std::cos(angle), radius * std::sin(angle)};
}

std::vector<vec2> Jyx_Math::CalculatePhyllotaxisPath(float degree, float scale, int startNumber, int endNumber) {
  std::vector<vec2> path;
  for (int i = startNumber; i < endNumber; ++i) path.push_back(CalculatePhyllotaxis(degree, scale, i));
  return path;
}

int Jyx_Math::WeightedRandomIndex(const std::vector<float>& weights, float randomValue01) {
  // The draw is scaled to the weights' sum, so they needn't add up to 1. Weights 1 and 3 with a
  // draw of 0.5 aim at 2; the running sum goes 1, 4, so index 1 is chosen.
  float target = std::accumulate(weights.begin(), weights.end(), 0.0f) * randomValue01, sum = 0;
  for (size_t i = 0; i < weights.size(); ++i)
    if ((sum += weights[i]) >= target) return int(i);
  // Reached without weights, which gives -1, or with a draw above 1, which gives the last index.
  return int(weights.size()) - 1;
}

std::vector<float> Jyx_Math::Normalize(std::vector<float> values) {
  float sum = std::accumulate(values.begin(), values.end(), 0.0f);
  for (float& value : values) value /= sum;
  return values;
}
}  // namespace Jyx::Math
