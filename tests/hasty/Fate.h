#pragma once
#include <array>

#include "engine/base/date.h"
#include "engine/base/random.h"

// What outlives a death of the game, in memory that all its lives share.
struct Fate {
  bool isTaught = false;                                  // taken by the hand, as new players are
  int64_t now = DateTime(2026, 12, 24, 18, 0, 30).ticks;  // on the device's clock
  Random::State chance{};
  size_t next = 0;         // step
  double serverDelay = 0;  // seconds
  float serverFails = 0;   // 0 to 1: how often
  bool isOnline = true;
  std::array<uint16_t, 4096> pressed{};  // how often, by what stands there: he is curious
  char held[20000] = "";                 // a line each: what the player had when the game ended
  char fault[2000] = "";
};
