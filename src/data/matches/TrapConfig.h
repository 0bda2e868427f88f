#pragma once
#include "engine/base/type.h"

// One trap of an arena; its template is below "Traps/".
struct TrapConfig {
  std::string trap;
  vec3 position{};
  int timeOn = 15;
  int timeOff = 10;
  int startDelay = 0;
  bool useRotation = false;
  quat rotation{1, 0, 0, 0};
  DESCRIBED(TrapConfig)
};
