/*
 * Turns texts, colours, counts and dates into save bytes and back. The writer appends to one
 * string and the reader takes its view from the front through Take, so each read must follow the
 * order of the writes. A failed check throws and does not put the bytes back.
 */
#include "data/serialization/ByteStream.h"

#include <stdexcept>

#include "engine/base/utf8.h"

void ByteWriter::Text(std::string_view text) {
  size_t left = text.size();
  // The low groups go first and the top bit says that more follow: a length of 300 gives 172 and
  // 2.
  for (; left > 127; left >>= 7) Byte(int64_t(left & 127) | 128);
  Byte(int64_t(left));
  bytes_ += text;
}

void ByteWriter::Coded(const std::string& text, uint8_t (*codeOf)(std::string_view)) {
  uint8_t code = codeOf(text);
  Byte(code);
  if (code == 255) Text(text);
}

void ByteWriter::Colour(vec4 colour) {
  std::array<int, 3> bytes;
  for (int i = 0; i < 3; ++i) bytes[i] = int(std::clamp(colour[i], 0.0f, 1.0f) * 254);
  // The steps end at 254, so that 255 in the first byte can only mean white.
  if (bytes == std::array{254, 254, 254}) return Byte(255);
  for (int byte : bytes) Byte(byte);
}

// The caller must write exactly as many entries as this returns, or the reader loses its place.
size_t ByteWriter::Count(size_t entries, size_t most) {
  entries = std::min(entries, most);
  Byte(int64_t(entries));
  return entries;
}

std::string_view ByteReader::Take(size_t count) {
  if (count > rest_.size()) throw std::runtime_error("the bytes end too early");
  // The view points into the bytes given to the reader; nothing is copied.
  std::string_view taken = rest_.substr(0, count);
  rest_.remove_prefix(count);
  return taken;
}

float ByteReader::Float() {
  float number = Get<float>();
  if (!std::isfinite(number)) throw std::runtime_error("a number is none");
  return number;
}

DateTime ByteReader::Date() {
  static const int64_t end = DateTime(9999, 12, 31, 23, 59, 59).ticks + TimeSpan::PER_SECOND;
  int64_t ticks = Get<int64_t>();
  if (ticks < 0 || ticks >= end) throw std::runtime_error("a date lies outside the calendar");
  return DateTime(ticks);
}

std::string ByteReader::Text() {
  size_t length = 0;
  for (int shift = 0;; shift += 7) {
    uint8_t group = Byte();
    length |= size_t(group & 127) << shift;
    if (group < 128) break;
    if (shift > 28) throw std::runtime_error("a text is too long");
  }
  std::string text(Take(length));
  return IsUtf8(text) ? text : RepairUtf8(text);
}

std::string ByteReader::Coded(std::string (*textOf)(uint8_t), bool zeroIsEmpty) {
  uint8_t code = Byte();
  if (code == 255) return Text();
  return code == 0 && zeroIsEmpty ? "" : textOf(code);
}

vec4 ByteReader::Colour() {
  uint8_t red = Byte();
  if (red == 255) return {1, 1, 1, 1};
  float green = Byte() / 254.0f, blue = Byte() / 254.0f;
  return {red / 254.0f, green, blue, 1};
}
