/*
 * Controls how fast the stage runs through the shared StageRest::Speed(). A change of state
 * becomes a scale that is either written at once or kept as a target, which Approach nears with
 * each tick of the screen's clock. The previous state is remembered so that Restore can return to
 * it.
 */
#include "rules/matches/CombatTimeController.h"

#include "engine/world/stage_rest.h"

using States = CombatTimeControllerStates;

DESCRIBE(CombatTimeController) { type.Base<Component>(); }

float CombatTimeController::ScaleOf(States state) {
  switch (state) {
    case States::X2:
      return X2_MULTIPLIER;
    case States::TACTIC_VIEW:
      return TACTIC_VIEW_MULTIPLIER;
    case States::PAUSE:
      return 0;
    default:
      return 1;
  }
}

void CombatTimeController::OnCreate() {
  StageRest::Speed() = 1;
  // The stage may stand still: smooth changes follow the screen's clock.
  World::Get().onTweens.Add(this, [this](Clock& clock) {
    if (&clock == &World::Get().screen) Approach();
  });
}
void CombatTimeController::OnDestroy() { StageRest::Speed() = 1; }

void CombatTimeController::SetTimeScale(float scale, bool instant) {
  if (blocked_) return;
  target_ = scale;
  if (!instant) return;
  StageRest::Speed() = scale;
  target_.reset();
}

void CombatTimeController::Approach() {
  if (!target_) return;
  float& speed = StageRest::Speed();
  // The step shrinks with the speed, but has a lower bound: at speed 0 it would otherwise be 0 and
  // a paused stage could never speed up again.
  float step = World::Get().screen.step * std::max(speed, TACTIC_VIEW_MULTIPLIER) * TIMESCALE_CHANGE_SPEED;
  speed = speed < *target_ ? std::min(speed + step, *target_) : std::max(speed - step, *target_);
  if (std::abs(speed - *target_) > 0.01f) return;
  speed = *target_;
  target_.reset();
}

void CombatTimeController::Change(States state, bool instant) {
  if (state == state_ || blocked_) return;
  last_ = std::exchange(state_, state);
  SetTimeScale(ScaleOf(state), instant);
}

void CombatTimeController::ChangeToState(States state, bool instant) {
  restored_ = false;
  Change(state, instant);
}
void CombatTimeController::Restore(bool instant) {
  // Works once per ChangeToState: X2, then pause, then Restore gives X2 again, and a second
  // Restore does nothing.
  if (!std::exchange(restored_, true)) Change(last_, instant);
}
void CombatTimeController::Pause(bool pause) {
  if (pause)
    ChangeToState(States::PAUSE, true);
  else
    Restore(true);
}
void CombatTimeController::GuaranteeNormalTimeAndBlock() {
  // Must precede the block, which Change itself obeys.
  Change(States::NORMAL, true);
  blocked_ = true;
}
