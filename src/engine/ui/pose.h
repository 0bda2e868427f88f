#pragma once
#include "engine/ui/rect.h"

// How a rectangle is shifted, scaled and turned about its middle, on top of its layout.
struct Rect::Pose {
  vec2 middle{0}, shift{0}, scale{1};
  float degrees = 0;  // clockwise
  bool IsPlain() const { return shift == vec2(0) && scale == vec2(1) && degrees == 0; }

  vec2 Apply(vec2 p) const { return IsPlain() ? p : middle + shift + Turned((p - middle) * scale, degrees); }
  vec2 Undo(vec2 p) const {
    if (IsPlain()) return p;
    vec2 flat = Turned(p - middle - shift, -degrees);
    return middle + vec2(scale.x ? flat.x / scale.x : 1e9f, scale.y ? flat.y / scale.y : 1e9f);
  }
  static vec2 Turned(vec2 v, float degrees) {
    if (degrees == 0) return v;
    float c = std::cos(glm::radians(degrees)), s = std::sin(glm::radians(degrees));
    return {v.x * c - v.y * s, v.x * s + v.y * c};
  }
};
