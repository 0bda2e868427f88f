#pragma once
#include "engine/standard.h"

// One of the two clocks of a run. The stage advances in whole steps of 1/60 s at the speed that the game sets; the
// screen follows real time and goes on while the game is paused.
struct Clock {
  double time = 0;  // seconds since the run began
  float step = 0;   // length of the current step
  uint64_t steps = 0;
};

constexpr float STAGE_STEP = 1.0f / 60.0f;
