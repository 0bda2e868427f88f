/*
 * Holds a colour as four plain floats that mix and fade channel by channel, and ties it to its
 * text form through TextForm. The constructors store what they get, without clamping.
 */
#pragma once
#include "engine/base/type.h"

// Red, green, blue, opacity; 0 to 1. In files "#e9cf9c" or "#e9cf9c80".
struct Colour {
  float r = 1, g = 1, b = 1, a = 1;
  constexpr Colour() = default;
  constexpr Colour(float r, float g, float b, float a = 1) : r(r), g(g), b(b), a(a) {}
  // Bits above the low 24 are masked off; 0xe9cf9c gives a red of 233 / 255.
  static constexpr Colour Hex(uint32_t rgb, float a = 1) {
    return {float(rgb >> 16 & 255) / 255, float(rgb >> 8 & 255) / 255, float(rgb & 255) / 255, a};
  }
  static std::optional<Colour> Parse(std::string_view text);
  static Colour FromHsv(float hue, float saturation, float value, float a = 1);  // all 0 to 1
  vec3 ToHsv() const;
  // A share outside 0 to 1 runs past the ends.
  Colour Mix(Colour other, float share) const {
    return {r + (other.r - r) * share, g + (other.g - g) * share, b + (other.b - b) * share, a + (other.a - a) * share};
  }
  Colour Faded(float by) const { return {r, g, b, a * by}; }
  vec4 Vec() const { return {r, g, b, a}; }
  bool operator==(const Colour&) const = default;
};

namespace type_detail {
template <>
struct TextForm<Colour> {
  static constexpr const char* Name = "colour";
  static std::string To(const Colour& c);
  static bool From(Colour& c, std::string_view text);
};
}  // namespace type_detail
