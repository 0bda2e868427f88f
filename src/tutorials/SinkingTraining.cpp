/*
 * Lifts a training bar one point above its true marks, then lets value and next drop back in turn
 * while it pulses. Show adds the component and OnCreate starts the routine. OnDestroy sets scale
 * and marks right again, even if the window closes halfway.
 */
#include "tutorials/SinkingTraining.h"

#include "engine/ui/display.h"
#include "engine/ui/reader.h"
#include "engine/world/tween.h"
#include "rules/gladiators/FighterSettings.h"

DESCRIBE(SinkingTraining) { type.Base<Component>(); }

namespace {
Ref<SinkingTraining> running;
constexpr float FIRST = 1, SECOND = 1.5f, LAST = 0.8f;  // seconds before the front sinks, the back, and the end
constexpr float SWELLS = 1.08f, PULSE = 0.4f;
}  // namespace

bool SinkingTraining::IsRunning() { return running; }

Object* SinkingTraining::Show(const std::string& bar) {
  for (const Seen& seen : ScreenReader::Read())
    if (seen.name == bar && seen.object->Get<Bar>()) {
      running = seen.object->Add<SinkingTraining>();
      return seen.object;
    }
  return nullptr;
}

void SinkingTraining::OnCreate() {
  bar_ = Get<Bar>();
  value_ = bar_->value;
  next_ = bar_->next;
  // With a maxTraining of 10 a point is 0.1; marks at 0.95 are then drawn at 1, not 1.05.
  float point = 1 / float(FighterSettings::Get().maxTraining);
  bar_->value = bar_->next = std::min(1.0f, std::max(value_, next_) + point);
  bar_->Jump();
  // Loops without end, so OnDestroy has to kill it.
  Tweens::Scale(*object, vec3(SWELLS, SWELLS, 1), PULSE).Loops(-1, true);
  StartRoutine(ReduceTrainingRoutine());
}

Routine SinkingTraining::ReduceTrainingRoutine() {
  co_await Seconds(FIRST);
  bar_->value = value_;
  co_await Seconds(SECOND);
  bar_->next = next_;
  co_await Seconds(LAST);
  Remove();
}

void SinkingTraining::OnDestroy() {
  Tweens::Kill(*object);
  object->SetLocalScale(vec3(1));
  if (!bar_) return;  // it goes with its window
  bar_->value = value_;
  bar_->next = next_;
}
