/*
 * Measures the frame rate over a set time and turns it into a quality and a resolution multiplier.
 * Initialize starts or restarts the count, OnFrame counts, and FinishTest stores the choice and
 * stops. The result is not applied here: callers wait for HasFinished and then read it.
 */
#include "core/quality/FPSQualityAutoSetting.h"

#include "engine/base/log.h"
#include "engine/world/world.h"

DESCRIBE(FPSQualityAutoSetting) {
  type.Base<Component>();
  FIELDS(timeToGatherPerformanceInfo);
}

FPSQualityAutoSetting::Choice FPSQualityAutoSetting::Choose(float rate) {
  static const struct {
    float above;
    Choice choice;
  } ROWS[] = {{50, {QualitySelector::Quality5, 1}},     {43, {QualitySelector::Quality4, 0.75f}},
              {33, {QualitySelector::Quality3, 0.75f}}, {25, {QualitySelector::Quality3, 0.5f}},
              {15, {QualitySelector::Quality2, 0.5f}},  {8, {QualitySelector::Quality1, 0.5f}}};
  // The rows descend and the first match wins. The limits are exclusive: a rate of 50 falls to
  // Quality4, and 8 to Quality0.
  for (auto& row : ROWS)
    if (rate > row.above) return row.choice;
  return {QualitySelector::Quality0, 0.5f};
}

void FPSQualityAutoSetting::Initialize() {
  frameCount_ = 0;
  hasFinished_ = false;
  enableQualityCheck_ = true;
  startedAt_ = World::Get().screen.time;
}

// Pictures, not steps: the scene of this component lives on the screen's clock.
void FPSQualityAutoSetting::OnFrame() {
  if (!enableQualityCheck_) return;
  ++frameCount_;
  if (World::Get().screen.time > startedAt_ + timeToGatherPerformanceInfo) FinishTest();
}

void FPSQualityAutoSetting::FinishTest() {
  // Divides by the set time, not by the slightly longer time that has passed: 180 pictures in 4
  // seconds are 45, hence Quality4.
  choice_ = Choose(frameCount_ / timeToGatherPerformanceInfo);
  Log::Info("Finished performance check");
  Log::Info("Performance {0}", EnumName(choice_.quality));
  enableQualityCheck_ = false;
  hasFinished_ = true;
}
