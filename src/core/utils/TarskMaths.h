#pragma once
#include "engine/standard.h"

// Angles are in degrees.
class TarskMaths {
 public:
  static float GetFovXRad(float aspectRatio, float fovY);  // from the vertical field of view; radians
  // Between two directions as seen along an axis of length 1; negative clockwise around y.
  static float GetSignedAngle(vec3 up, vec3 v1, vec3 v2);
  static float GetSignedAngle(vec3 v1, vec3 v2);
  static float AngleSigned(vec3 v1, vec3 v2, vec3 n);
  static vec3 VectorProjectionOverPlane(vec3 v, vec3 n) { return v - n * glm::dot(v, n); }
  static vec3 RotatePointAroundAxis(vec3 center, vec3 axis, float degrees, vec3 point);
  static int Mod(int a, int b);  // never negative for b above 0
  // Unsorted; all of them when there are fewer.
  static std::vector<int> GetNMaxValues(const std::vector<int>& values, int valuesToReturn);
  static std::vector<int> GetNMinValues(const std::vector<int>& values, int valuesToReturn);
};
