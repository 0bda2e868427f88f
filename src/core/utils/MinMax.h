#pragma once
#include "engine/base/type.h"

// A range to draw from, and a value within it.
struct MinMax {
  float min = 0;
  float valueForMin = 0;  // outer values that the ends of the range stand for
  float max = 0;
  float valueForMax = 0;
  float currentValue = 0;

  void SetValue(float newValue) { currentValue = Clamped(newValue); }
  float GetValue() const { return currentValue; }
  float Sample(float percentage) const { return min + std::clamp(percentage, 0.0f, 1.0f) * (max - min); }
  float SampleWithData(float data) const { return Sample((data - valueForMin) / (valueForMax - valueForMin)); }
  float SetPercentage(float percentage) { return currentValue = Sample(percentage); }
  float GetPercentage() const { return currentValue / max; }  // of the upper end, not of the range
  float SetWithRandomValue();
  int SetWithRandomValueInt();  // below the upper end
  std::string ToString() const;
  DESCRIBED(MinMax)

 private:
  // Also where a file has the ends the wrong way round.
  float Clamped(float value) const { return std::max(min, std::min(value, max)); }
};
