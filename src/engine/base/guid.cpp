/*
 * Draws 128 random bits from a generator that each thread seeds once for itself, so no lock is
 * needed.
 */
#include "engine/base/guid.h"

#include <random>

std::string NewGuid() {
  thread_local std::mt19937_64 source = [] {
    std::random_device device;
    std::seed_seq seed{device(), device(), device(), device(), device(), device(), device(), device()};
    return std::mt19937_64(seed);
  }();
  std::array<uint64_t, 2> bits{source(), source()};
  bits[0] = (bits[0] & ~0xF000ull) | 0x4000;  // random kind
  // The top bits become 10, so the fourth group starts with 8, 9, a or b.
  bits[1] = (bits[1] & ~(3ull << 62)) | (uint64_t(2) << 62);
  std::string text;
  text.reserve(36);
  for (int i = 0; i < 32; ++i) {
    if (i == 8 || i == 12 || i == 16 || i == 20) text += '-';
    text += "0123456789abcdef"[bits[i / 16] >> (60 - i % 16 * 4) & 15];
  }
  return text;
}
