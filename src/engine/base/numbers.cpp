/*
 * Reads lists of finite floats and rounds doubles to int.
 */
#include "engine/base/numbers.h"

#include <charconv>

std::optional<std::vector<float>> ReadNumbers(std::string_view text) {
  std::vector<float> numbers;
  const char* at = text.data();
  const char* end = at + text.size();
  for (;;) {
    while (at != end && (*at == ' ' || *at == ',' || *at == '\n' || *at == '\t' || *at == '\r')) ++at;
    // Text that is empty or only separators gives an empty list, not a fault.
    if (at == end) return numbers;
    float number = 0;
    auto [next, fault] = std::from_chars(at, end, number);
    if (fault != std::errc() || !std::isfinite(number)) return std::nullopt;
    numbers.push_back(number);
    at = next;
  }
}

int RoundToEven(double value) {
  if (std::isnan(value)) return 0;
  // Clamping must come before the cast, which is undefined for a double outside the range of int.
  return int(std::clamp(std::nearbyint(value), double(INT32_MIN), double(INT32_MAX)));
}
