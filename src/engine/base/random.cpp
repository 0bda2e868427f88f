/*
 * Draws integers, floats and points in a circle from four words of state. Each draw comes down to
 * Next(), so a seed and the order of calls settle the results. General() and Looks() keep separate
 * states, so draws from one do not move the other.
 */
#include "engine/base/random.h"

#include <chrono>

// xoshiro128**: small, quick, and its whole state can be kept and put back.
namespace {
uint32_t TurnLeft(uint32_t v, int by) { return v << by | v >> (32 - by); }
}  // namespace

void Random::Seed(uint32_t seed) {
  uint64_t mixed = seed;
  for (uint32_t& part : state_) {
    mixed += 0x9E3779B97F4A7C15;
    uint64_t z = mixed;
    z = (z ^ z >> 30) * 0xBF58476D1CE4E5B9;
    z = (z ^ z >> 27) * 0x94D049BB133111EB;
    part = uint32_t(z >> 32 ^ z);
  }
}

uint32_t Random::Next() {
  uint32_t result = TurnLeft(state_[1] * 5, 7) * 9;
  uint32_t shifted = state_[1] << 9;
  state_[2] ^= state_[0];
  state_[3] ^= state_[1];
  state_[1] ^= state_[2];
  state_[0] ^= state_[3];
  state_[2] ^= shifted;
  state_[3] = TurnLeft(state_[3], 11);
  return result;
}

float Random::Value() { return float(Next() >> 8) / float(0xFFFFFF); }

int Random::Range(int from, int before) {
  if (before <= from) return from;
  uint64_t span = uint64_t(int64_t(before) - from);
  // The high half of the product scales the draw to the span: for Range(1, 7), a draw of
  // 0x80000000 times 6 gives 3, and so 4.
  return int(from + int64_t(Next() * span >> 32));
}

float Random::Range(float from, float to) {
  float share = Value();
  return share == 1 ? to : from + (to - from) * share;
}

vec2 Random::InUnitCircle() {
  float angle = Range(0.0f, 6.2831853f);
  // Without the root, points would crowd around the middle.
  float radius = std::sqrt(Value());
  return {radius * std::cos(angle), radius * std::sin(angle)};
}

Random& Random::General() {
  static Random random;
  return random;
}

Random& Random::Looks() {
  static Random random(uint32_t(std::chrono::steady_clock::now().time_since_epoch().count()));
  return random;
}
