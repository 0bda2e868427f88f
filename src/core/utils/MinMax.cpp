/*
 * Draws random values into a range and describes its fields for loading. Both draws store their
 * result in currentValue as well as returning it.
 */
#include "core/utils/MinMax.h"

#include "engine/base/log.h"
#include "engine/base/random.h"

DESCRIBE(MinMax) { FIELDS(min, valueForMin, max, valueForMax, currentValue); }

float MinMax::SetWithRandomValue() { return currentValue = Clamped(Random::Looks().Range(min, max)); }

int MinMax::SetWithRandomValueInt() {
  // The ends lose their fractions before the draw, so the result may need clamping: for 1.5 to 4.8
  // a drawn 1 is kept as 1.5 and returned as 1.
  currentValue = Clamped(float(Random::Looks().Range(int(min), int(max))));
  return int(currentValue);
}

std::string MinMax::ToString() const { return Log::Fill("[MinMax: Value={0}]", {Log::ToText(currentValue)}); }
