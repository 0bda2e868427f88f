#pragma once
#include "engine/base/type.h"

// What an amount, or a time in seconds, costs in hard coins: linear between steps, proportional beyond the last.
struct ResourcesHCStepEquation {
  struct Step {
    float xValue = 0;
    float gems = 0;
    DESCRIBED(Step)
  };
  std::vector<Step> steps;  // by growing xValue

  int GetValue(float x) const;
  DESCRIBED(ResourcesHCStepEquation)
};
