#pragma once
#include "engine/standard.h"

namespace Zuv {
// The step by which a chance grows with every failure, so that over many tries it comes out as named.
class DeltaDataProvider {
 public:
  static float GetDeltaData(float chance);  // of 0 to 1
  static float GetNearestValue(float val);  // in percent, in steps of a half
};
}  // namespace Zuv
