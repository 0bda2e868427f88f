#pragma once
#include "engine/world/component.h"
#include "engine/world/routine.h"

class Bar;

// Shows how training fades: the bar beside it gains a point, and loses it again before the player's eyes.
class SinkingTraining : public Component {
 public:
  static Object* Show(const std::string& bar);  // the bar; none while it can't be seen
  static bool IsRunning();
  DESCRIBED_CLASS(SinkingTraining)

 protected:
  void OnCreate() override;
  void OnDisable() override { Remove(); }  // its window was closed
  void OnDestroy() override;

 private:
  Routine ReduceTrainingRoutine();
  Ref<Bar> bar_;
  float value_ = 0, next_ = 0;  // as they are
};
