#include "engine/render/noise.h"

uint32_t Scramble(uint32_t x) {
  x = (x ^ x >> 16) * 0x7feb352du;
  x = (x ^ x >> 15) * 0x846ca68bu;
  return x ^ x >> 16;
}

float SoftNoise(vec2 at) {
  glm::ivec2 cell = glm::floor(at);
  vec2 u = at - vec2(cell);
  u = u * u * (3.0f - 2.0f * u);
  auto corner = [&](int x, int z) {
    uint32_t key = uint32_t(cell.x + x) * 374761393u + uint32_t(cell.y + z) * 668265263u;
    return float(Scramble(key) >> 8) / 16777216.0f;
  };
  return glm::mix(glm::mix(corner(0, 0), corner(1, 0), u.x), glm::mix(corner(0, 1), corner(1, 1), u.x), u.y);
}

float CloudNoise(vec2 at) {
  return SoftNoise(at) * 0.5f + SoftNoise(at * 2.1f + vec2(7, 0)) * 0.28f + SoftNoise(at * 4.3f + vec2(0, 3)) * 0.15f +
         SoftNoise(at * 9.0f) * 0.07f;
}
