#pragma once
#include "engine/base/event.h"

// The fight's logical clock: it counts events, not seconds, so that a replay meets every moment again. The replay
// manager listens to act and compare at its ticks.
class ReplayClock {
 public:
  static void IncrementTickCount(std::string_view context);
  static int GetCurrentTick() { return tick_; }
  static void Reset() { tick_ = 0; }
  static Event<int> OnTick;
  static inline std::function<void(int tick, std::string_view context)> listener;

 private:
  static inline int tick_ = 0;
};
