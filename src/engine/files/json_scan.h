#pragma once
#include <bit>
#include <cstring>

#include "engine/standard.h"

// The first byte of a JSON text that needs care: a quote, a backslash, a control character, or with HighToo one that
// is not ASCII. Eight bytes at a time.
template <bool HighToo>
const char* FindSpecial(const char* at, const char* end) {
  constexpr uint64_t ONES = 0x0101010101010101, HIGH = 0x8080808080808080;
  auto zeroIn = [](uint64_t v) { return (v - ONES) & ~v; };
  for (; end - at >= 8; at += 8) {
    uint64_t v;
    std::memcpy(&v, at, 8);
    uint64_t found = zeroIn(v ^ ONES * '"') | zeroIn(v ^ ONES * '\\') | ((v - ONES * 0x20) & ~v);
    if (HighToo) found |= v;
    if (found & HIGH) return at + std::countr_zero(found & HIGH) / 8;
  }
  for (; at < end; ++at) {
    uint8_t c = uint8_t(*at);
    if (c == '"' || c == '\\' || c < 0x20 || (HighToo && c >= 0x80)) break;
  }
  return at;
}
