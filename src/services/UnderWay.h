#pragma once
#include "engine/world/world.h"

// Whether a question is with the server, so that it is not asked again meanwhile. An answer that has not come by then
// is lost, and holds up nothing any more.
class UnderWay {
 public:
  static constexpr double LONGEST = 20;  // seconds
  void Begin() { until_ = World::Get().screen.time + LONGEST; }
  void End() { until_ = 0; }
  explicit operator bool() const { return World::Get().screen.time < until_; }

 private:
  double until_ = 0;
};
