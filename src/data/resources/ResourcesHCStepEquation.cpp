/*
 * Turns an amount or a time into a price by walking the steps in order, interpolating between two
 * of them and scaling up from the last one beyond it. The walk relies on growing xValue.
 */
#include "data/resources/ResourcesHCStepEquation.h"

#include "engine/base/log.h"
#include "engine/base/numbers.h"

DESCRIBE(ResourcesHCStepEquation::Step) {
  type.Name("ResourcesHCStepEquation.Step");
  FIELDS(xValue, gems);
}

DESCRIBE(ResourcesHCStepEquation) { FIELDS(steps); }

int ResourcesHCStepEquation::GetValue(float x) const {
  if (steps.empty()) {
    Log::Error("[ERROR] You have to add the HC cost");
    return 9999;  // rather too dear than free
  }
  const Step& first = steps.front();
  const Step& last = steps.back();
  // A single step of 1 to 1 stands for one hard coin per unit, cut to a whole number.
  if (steps.size() == 1 && first.xValue == 1 && first.gems == 1) return int(x);
  if (x == 0) return 0;
  // Tested after 0, so that nothing is free while a small amount costs the whole first step.
  if (x < first.xValue) return int(first.gems);
  for (size_t i = 0; i + 1 < steps.size(); ++i) {
    const Step &from = steps[i], &to = steps[i + 1];
    // With steps 100 for 10 and 200 for 30, x = 150 gives 10 + 50 / (100 / 20) = 20, rounded down
    // where needed.
    if (to.xValue > x)
      return int(std::floor(from.gems + (x - from.xValue) / ((to.xValue - from.xValue) / (to.gems - from.gems))));
  }
  // Joins the last step without a jump: with 200 for 30, x = 200 gives 30 and 400 gives 60.
  return RoundToEven(x / last.xValue * last.gems);
}
