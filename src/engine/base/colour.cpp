/*
 * Turns colours into hex text or hue, saturation and value, and back.
 */
#include "engine/base/colour.h"

#include <charconv>

std::optional<Colour> Colour::Parse(std::string_view text) {
  if (!text.starts_with('#') || (text.size() != 7 && text.size() != 9)) return std::nullopt;
  uint32_t bits = 0;
  auto [end, error] = std::from_chars(text.data() + 1, text.data() + text.size(), bits, 16);
  // from_chars stops quietly at the first character that is no hex digit; without the check of end
  // "#12g456" would pass.
  if (error != std::errc() || end != text.data() + text.size()) return std::nullopt;
  return text.size() == 7 ? Hex(bits) : Hex(bits >> 8, float(bits & 255) / 255);
}

Colour Colour::FromHsv(float hue, float saturation, float value, float a) {
  float turn = (hue - std::floor(hue)) * 6;
  auto channel = [&](float offset) {
    // Hue 1/3 gives turn 2 and so k = 1, 5 and 3: red and blue lose their full share, green loses
    // nothing.
    float k = std::fmod(offset + turn, 6.0f);
    return value - value * saturation * std::clamp(std::min(k, 4 - k), 0.0f, 1.0f);
  };
  return {channel(5), channel(3), channel(1), a};
}

vec3 Colour::ToHsv() const {
  float most = std::max({r, g, b}), spread = most - std::min({r, g, b});
  // Greys, black among them, have no hue, and going on would divide by zero.
  if (spread <= 0) return {0, 0, most};
  float hue = most == r ? (g - b) / spread : most == g ? 2 + (b - r) / spread : 4 + (r - g) / spread;
  return {(hue < 0 ? hue + 6 : hue) / 6, spread / most, most};
}

std::string type_detail::TextForm<Colour>::To(const Colour& c) {
  // Asking for v > 0 sends NaN to 0 as well. Adding a half rounds: .5 becomes 128, "80".
  auto byte = [](float v) { return v > 0 ? int(std::min(v, 1.0f) * 255 + 0.5f) : 0; };
  char text[10];
  int length = std::snprintf(text, sizeof text, "#%02x%02x%02x", byte(c.r), byte(c.g), byte(c.b));
  if (byte(c.a) < 255) length += std::snprintf(text + length, 3, "%02x", byte(c.a));
  return std::string(text, length);
}

bool type_detail::TextForm<Colour>::From(Colour& c, std::string_view text) {
  auto parsed = Colour::Parse(text);
  if (parsed) c = *parsed;
  return parsed.has_value();
}
