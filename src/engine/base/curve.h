#pragma once
#include "engine/base/type.h"

// A keyframed curve. Outside its keys it keeps the value at their end; an infinite argument counts as outside.
struct Curve {
  struct Key {
    float time = 0;
    float value = 0;
    float in = 0;   // slope arriving
    float out = 0;  // slope leaving
    DESCRIBED(Key)
  };
  std::vector<Key> keys;

  float At(float time) const;
  float Length() const { return keys.empty() ? 0 : keys.back().time; }
  // Straight lines through the points.
  static Curve Through(std::vector<vec2> points);
  DESCRIBED(Curve)
};

namespace type_detail {
// Straight lines may be written short: "0 1; 10 2.5".
template <>
struct TextForm<Curve> {
  static bool From(Curve& curve, std::string_view text);
};
}  // namespace type_detail
