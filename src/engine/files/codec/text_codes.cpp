#include "engine/files/codec/text_codes.h"

namespace {
constexpr std::string_view LETTERS = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";
constexpr std::string_view HEX = "0123456789abcdef";

constexpr std::array<int8_t, 256> Backwards(std::string_view letters) {
  std::array<int8_t, 256> values{};
  for (int8_t& v : values) v = -1;
  for (size_t i = 0; i < letters.size(); ++i) values[uint8_t(letters[i])] = int8_t(i);
  return values;
}
constexpr std::array<int8_t, 256> VALUES = Backwards(LETTERS);

bool IsBlank(char c) { return c == ' ' || c == '\n' || c == '\r' || c == '\t'; }
}  // namespace

std::string ToBase64(std::string_view bytes) {
  std::string text;
  text.reserve((bytes.size() + 2) / 3 * 4);
  for (size_t i = 0; i < bytes.size(); i += 3) {
    size_t count = std::min<size_t>(bytes.size() - i, 3);
    uint32_t group = 0;
    for (size_t j = 0; j < 3; ++j) group = group << 8 | (j < count ? uint8_t(bytes[i + j]) : 0);
    for (size_t j = 0; j < 4; ++j) text += j <= count ? LETTERS[group >> (18 - 6 * j) & 63] : '=';
  }
  return text;
}

std::optional<std::string> FromBase64(std::string_view text) {
  std::string bytes;
  bytes.reserve(text.size() / 4 * 3);
  uint32_t group = 0;
  int letters = 0, padding = 0;
  for (char c : text) {
    if (IsBlank(c)) continue;
    int value = VALUES[uint8_t(c)];
    if (c == '=' && letters >= 2)
      ++padding, value = 0;
    else if (value < 0 || padding > 0)
      return std::nullopt;
    group = group << 6 | uint32_t(value);
    if (++letters < 4) continue;
    for (int i = 0; i < 3 - padding; ++i) bytes += char(group >> (16 - 8 * i));
    letters = 0;
    group = 0;
  }
  if (letters != 0) return std::nullopt;
  return bytes;
}

std::string ToHex(std::string_view bytes) {
  std::string text;
  text.reserve(bytes.size() * 2);
  for (char c : bytes) text += {HEX[uint8_t(c) >> 4], HEX[c & 15]};
  return text;
}

std::optional<std::string> FromHex(std::string_view text) {
  if (text.size() % 2) return std::nullopt;
  std::string bytes;
  for (size_t i = 0; i < text.size(); i += 2) {
    auto digit = [](char c) { return HEX.find(c >= 'A' && c <= 'F' ? char(c + 32) : c); };
    size_t high = digit(text[i]), low = digit(text[i + 1]);
    if (high == std::string_view::npos || low == std::string_view::npos) return std::nullopt;
    bytes += char(high << 4 | low);
  }
  return bytes;
}
