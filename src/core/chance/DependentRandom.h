#pragma once
#include "engine/standard.h"

namespace Zuv {
// Chance without long dry runs: an event gains on every failure until it happens, and comes at its nominal rate over
// many tries. Each series of tries has a key. Draws come from the named stream of fights, so that replays repeat.
class DependentRandom {
 public:
  static constexpr const char* seedID = "DependentRandom";

  // Counts that are stored outlive the scene.
  static bool IsProcked(const std::string& key, float sourceChance, bool needSerialize = false);
  // One of several outcomes by their weights.
  static int WhatProcked(const std::string& key, const std::vector<float>& sourceChances, bool needSerialize = false);

  // Likewise, with counts of the caller's own, for what must come out alike whenever it is asked.
  static int WhatProcked(std::vector<int>& fails, const std::vector<float>& sourceChances, float drawn);

  // Whoever keeps the streams plugs in here: 0 to 1, both ends included.
  using Draw = float (*)(const std::string& id, std::string_view context);
  static Draw RandFloat;
};
}  // namespace Zuv
