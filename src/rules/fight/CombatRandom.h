#pragma once
#include "engine/standard.h"

// Chance that must come out the same when a match is played again: named streams that never mix. The context only says
// who draws.
class CombatRandom {
 public:
  static void SetSeed(const std::string& id, uint32_t seed, std::string_view context);
  static int RandInt(const std::string& id, std::string_view context);      // 0 to 32767
  static float RandFloat(const std::string& id, std::string_view context);  // both ends included
  // An empty range takes no draw. Integers exclude the upper bound, floats include both.
  static int Range(const std::string& id, int min, int max, std::string_view context);
  static float Range(const std::string& id, float min, float max, std::string_view context);
  static uint64_t GetSeed(const std::string& id);

  // Hears every draw, for logs that compare two fights.
  static inline std::function<void(const std::string& id, int drawn, std::string_view context)> listener;
};
