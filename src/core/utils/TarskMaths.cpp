/*
 * Angle and integer helpers without state. The signed angle along an axis flattens both directions
 * onto the plane across it and passes them to the overload for two directions. The greatest and
 * the least n values come from one selection routine, which is given a different comparison.
 */
#include "core/utils/TarskMaths.h"

#include "engine/base/log.h"

namespace {
float UnsignedAngle(vec3 a, vec3 b) {
  float lengths = glm::length(a) * glm::length(b);
  // Rounding can push the quotient just past 1, where acos gives NaN, hence the clamp. A vector of
  // length 0 gives the angle 0.
  return lengths > 0 ? glm::degrees(std::acos(std::clamp(glm::dot(a, b) / lengths, -1.0f, 1.0f))) : 0;
}

// Each further value takes the place of the kept one that gives way most.
template <class Better>
std::vector<int> Keep(const std::vector<int>& values, int count, Better better) {
  if (count <= 0) {
    Log::Error("[ERROR] Trying to return a 0 value");
    return {};
  }
  if (count > int(values.size())) {
    Log::Error("[ERROR] Trying to return a more values than the lenght of the array. Returnign whole array");
    return values;
  }
  std::vector<int> kept(values.begin(), values.begin() + count);
  for (size_t i = kept.size(); i < values.size(); ++i) {
    // The swapped arguments make the minimum the value that gives way. For the 2 greatest of 3, 1,
    // 5, 2 the list goes from 3, 1 to 3, 5, and 2 then fails against 3.
    auto worst = std::min_element(kept.begin(), kept.end(), [&](int a, int b) { return better(b, a); });
    if (better(values[i], *worst)) *worst = values[i];
  }
  return kept;
}
}  // namespace

float TarskMaths::GetFovXRad(float aspectRatio, float fovY) {
  return 2 * std::atan(std::tan(glm::radians(fovY * 0.5f)) * aspectRatio);
}

float TarskMaths::GetSignedAngle(vec3 up, vec3 v1, vec3 v2) {
  return GetSignedAngle(VectorProjectionOverPlane(v1, up), VectorProjectionOverPlane(v2, up));
}

float TarskMaths::GetSignedAngle(vec3 v1, vec3 v2) {
  // From z to x the cross product points along y, so that turn is +90 and its reverse -90.
  return glm::cross(v1, v2).y < 0 ? -UnsignedAngle(v1, v2) : UnsignedAngle(v1, v2);
}

float TarskMaths::AngleSigned(vec3 v1, vec3 v2, vec3 n) {
  // The lengths of v1 and v2 scale both arguments alike, so neither has to be normalized.
  return glm::degrees(std::atan2(glm::dot(n, glm::cross(v1, v2)), glm::dot(v1, v2)));
}

vec3 TarskMaths::RotatePointAroundAxis(vec3 center, vec3 axis, float degrees, vec3 point) {
  return center + glm::angleAxis(glm::radians(degrees), glm::normalize(axis)) * (point - center);
}

int TarskMaths::Mod(int a, int b) {
  if (b == 0) return a;
  // The remainder takes the sign of a: -1 % 5 is -1, which becomes 4.
  int rest = a % b;
  return rest < 0 ? rest + b : rest;
}

std::vector<int> TarskMaths::GetNMaxValues(const std::vector<int>& values, int valuesToReturn) {
  return Keep(values, valuesToReturn, std::greater<int>());
}

std::vector<int> TarskMaths::GetNMinValues(const std::vector<int>& values, int valuesToReturn) {
  return Keep(values, valuesToReturn, std::less<int>());
}
