/*
 * Makes repeatable noise without a table: Scramble turns the number of a grid corner into a
 * height, and Between blends the four heights around a place.
 */
#include "engine/render/noise.h"

uint32_t Scramble(uint32_t x) {
  x = (x ^ x >> 16) * 0x7feb352du;
  x = (x ^ x >> 15) * 0x846ca68bu;
  return x ^ x >> 16;
}

namespace {
// Between the heights that the call gives to the four corners around the place.
template <class Height>
float Between(vec2 at, Height height) {
  glm::ivec2 cell = glm::floor(at);
  vec2 u = at - vec2(cell);
  // Flat at both ends, so that no crease shows where cells meet: 0.25 becomes 0.156.
  u = u * u * (3.0f - 2.0f * u);
  // 24 bits remain, which a float holds exactly, and the height stays below 1.
  auto corner = [&](int x, int z) { return float(height(cell.x + x, cell.y + z) >> 8) / 16777216.0f; };
  return glm::mix(glm::mix(corner(0, 0), corner(1, 0), u.x), glm::mix(corner(0, 1), corner(1, 1), u.x), u.y);
}
}  // namespace

float SoftNoise(vec2 at) {
  return Between(at, [](int x, int z) { return Scramble(uint32_t(x) * 374761393u + uint32_t(z) * 668265263u); });
}

float TilingNoise(vec2 at, int hills, uint32_t seed) {
  // Corner number hills wraps to 0, so the far edge meets the near one; this needs places from 0
  // upwards.
  return Between(at * float(hills), [&](int x, int z) {
    return Scramble(uint32_t(x % hills) * 7919u + uint32_t(z % hills) * 104729u + seed * 31u);
  });
}

float CloudNoise(vec2 at) {
  return SoftNoise(at) * 0.5f + SoftNoise(at * 2.1f + vec2(7, 0)) * 0.28f + SoftNoise(at * 4.3f + vec2(0, 3)) * 0.15f +
         SoftNoise(at * 9.0f) * 0.07f;
}
