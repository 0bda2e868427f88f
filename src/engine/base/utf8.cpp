/*
 * Writes code points as UTF-8 and checks or repairs text by walking it one character at a time;
 * SoundLength decides for both the check and the repair where a character ends.
 */
#include "engine/base/utf8.h"

namespace {
// The length of the sound character at the start, or 0.
size_t SoundLength(std::string_view text) {
  // Needs at least one byte; both callers test for an empty text first.
  uint8_t first = text[0];
  if (first < 0x80) return 1;
  size_t length = first >= 0xF0 ? 4 : first >= 0xE0 ? 3 : 2;
  if (first < 0xC2 || first > 0xF4 || text.size() < length) return 0;
  for (size_t i = 1; i < length; ++i)
    if ((uint8_t(text[i]) & 0xC0) != 0x80) return 0;
  uint8_t second = text[1];
  // A character has only one valid spelling, the shortest: E0 80 80 would be U+0000 in three
  // bytes. ED followed by A0 or more would be a surrogate, and F4 followed by 90 or more would lie
  // above U+10FFFF.
  bool overlong = (first == 0xE0 && second < 0xA0) || (first == 0xF0 && second < 0x90);
  bool outside = (first == 0xED && second > 0x9F) || (first == 0xF4 && second > 0x8F);
  return overlong || outside ? 0 : length;
}
}  // namespace

void AppendUtf8(std::string& text, char32_t c) {
  if (c > 0x10FFFF || (c >= 0xD800 && c < 0xE000)) c = 0xFFFD;
  if (c < 0x80) {
    text += char(c);
  } else if (c < 0x800) {
    text += {char(0xC0 | c >> 6), char(0x80 | (c & 63))};
  } else if (c < 0x10000) {
    // U+20AC becomes E2 82 AC: its top 4 bits, then two groups of 6.
    text += {char(0xE0 | c >> 12), char(0x80 | (c >> 6 & 63)), char(0x80 | (c & 63))};
  } else {
    text += {char(0xF0 | c >> 18), char(0x80 | (c >> 12 & 63)), char(0x80 | (c >> 6 & 63)), char(0x80 | (c & 63))};
  }
}

bool IsUtf8(std::string_view text) {
  while (!text.empty()) {
    size_t length = SoundLength(text);
    if (!length) return false;
    text.remove_prefix(length);
  }
  return true;
}

std::string RepairUtf8(std::string_view text) {
  std::string repaired;
  while (!text.empty()) {
    size_t length = SoundLength(text);
    if (length) {
      repaired += text.substr(0, length);
    } else {
      repaired += "\xEF\xBF\xBD";
      // Continuation bytes after the broken start go with it, so E2 82 before "A" gives one U+FFFD
      // and then "A".
      for (length = 1; length < text.size() && (uint8_t(text[length]) & 0xC0) == 0x80;) ++length;
    }
    text.remove_prefix(length);
  }
  return repaired;
}
