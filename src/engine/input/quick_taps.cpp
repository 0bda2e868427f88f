/*
 * Remembers the last click and judges whether a tap soon after it at the same place was meant for
 * what lies there now.
 */
#include "engine/input/quick_taps.h"

#include "engine/ui/button.h"

namespace {
bool IsOnePlace(vec2 a, vec2 b) {
  constexpr float WANDERS = 30;  // a finger between two taps
  return glm::distance(a, b) < WANDERS;
}
bool Closes(const Object* target) { return target && target->Get<CloseButton>(); }
}  // namespace

bool QuickTaps::IsForNobody(const Object* target, vec2 at, double now) const {
  if (!target || !click_ || !IsOnePlace(at, click_->at)) return false;
  const bool isSame = target == click_->target;
  if (isSame && !click_->isNext) return false;
  // A different target 0.4 seconds after the click is refused, since 0.4 is below 0.6; the same
  // one, set to isNext, is accepted from 0.3 on.
  const bool goesOn = isSame || (click_->hasClosed && Closes(target));
  return now - click_->time < (goesOn ? SECONDS / 2 : SECONDS);
}

void QuickTaps::HandleDown(vec2 at, double now) {
  if (!IsOnePlace(at, at_) || now - time_ >= SECONDS) since_ = now;
  at_ = at;
  time_ = now;
}

void QuickTaps::HandleClick(Object* target, vec2 at, double now) { click_ = {target, at, now, Closes(target), false}; }

void QuickTaps::HandleChange(const Object& control, bool isNext) {
  if (!click_ || click_->target != &control) return;
  click_->isNext = isNext;
  // From now on even this control counts as a different target.
  if (!isNext) click_->target = nullptr;
}
