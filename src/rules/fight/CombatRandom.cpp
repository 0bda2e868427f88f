/*
 * Keeps one linear congruential generator per name, so equal seeds and an equal order of draws
 * give equal results.
 */
#include "rules/fight/CombatRandom.h"

#include "core/chance/DependentRandom.h"

namespace {
uint32_t& State(const std::string& id) {
  static std::unordered_map<std::string, uint32_t> seeds;
  // A stream that was never seeded starts from 1.
  return seeds.try_emplace(id, 1).first->second;
}

// Chance that makes up for bad luck draws from a stream here, so that a fight with it can be played again.
[[maybe_unused]] const bool plugged = (Zuv::DependentRandom::RandFloat = &CombatRandom::RandFloat) != nullptr;
}  // namespace

void CombatRandom::SetSeed(const std::string& id, uint32_t seed, std::string_view) { State(id) = seed; }

int CombatRandom::RandInt(const std::string& id, std::string_view context) {
  uint32_t& state = State(id);
  // Unsigned overflow is part of the generator. From state 1 comes 1103527590, whose upper half
  // gives the draw 16838.
  state = state * 1103515245u + 12345u;
  int drawn = int(state >> 16 & 0x7FFF);
  if (listener) listener(id, drawn, context);
  return drawn;
}

float CombatRandom::RandFloat(const std::string& id, std::string_view context) {
  return float(RandInt(id, context)) / 32767.0f;
}

int CombatRandom::Range(const std::string& id, int min, int max, std::string_view context) {
  int64_t width = int64_t(max) - min;
  if (width == 0) return max;
  // With bounds 1 and 7 a draw of 16838 leaves remainder 2 and gives 3.
  return int(min + RandInt(id, context) % std::abs(width));
}

float CombatRandom::Range(const std::string& id, float min, float max, std::string_view context) {
  return min == max ? min : (max - min) * RandFloat(id, context) + min;
}

// This is the current state, not the first seed; setting it again resumes the stream here.
uint64_t CombatRandom::GetSeed(const std::string& id) { return State(id); }
