#pragma once
#include "engine/standard.h"

// Shapes of empty space: boxes around things, and lines through the scene.

struct Bounds {
  vec3 low{1e9f}, high{-1e9f};  // empty until something is in it
  bool IsEmpty() const { return low.x > high.x; }
  vec3 Middle() const { return (low + high) * 0.5f; }
  vec3 Size() const { return IsEmpty() ? vec3(0) : high - low; }
  void Add(vec3 point) {
    low = glm::min(low, point);
    high = glm::max(high, point);
  }
  void Add(const Bounds& other) {
    low = glm::min(low, other.low);
    high = glm::max(high, other.high);
  }
  vec3 Corner(int i) const { return {i & 1 ? high.x : low.x, i & 2 ? high.y : low.y, i & 4 ? high.z : low.z}; }
  Bounds Moved(const mat4& by) const {
    Bounds moved;
    if (!IsEmpty())
      for (int i = 0; i < 8; ++i) moved.Add(vec3(by * vec4(Corner(i), 1)));
    return moved;
  }
  // False only if nothing of it can be seen through that projection.
  bool IsSeenBy(const mat4& toClip) const;
};

struct Ray {
  vec3 from{0};
  vec3 direction{0, 0, 1};  // of length 1
  vec3 At(float distance) const { return from + direction * distance; }
  // Where it meets the horizontal plane of that height, if it does.
  std::optional<vec3> AtHeight(float y) const {
    float distance = (y - from.y) / direction.y;
    if (!std::isfinite(distance) || distance < 0) return std::nullopt;
    return At(distance);
  }
};
