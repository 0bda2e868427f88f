/*
 * Switches the animator on for a trigger and off again when its clip is over. SetTrigger keeps the
 * callback and wakes the animator; OnFrame then watches the state, waits a little after the end,
 * sleeps and calls back. A state that loops keeps it awake.
 */
#include "windows/common/UIAnimatorManager.h"

DESCRIBE(UIAnimatorManager) { type.Base<Component>(); }

Animator* UIAnimatorManager::Graph() const {
  auto* animator = Get<Animator>();
  return animator && !animator->controller.empty() ? animator : nullptr;
}

void UIAnimatorManager::SetTrigger(const std::string& trigger, std::function<void()> callback) {
  Animator* animator = Graph();
  if (!animator) {
    if (callback) callback();
    return;
  }
  // A callback that is still waiting is replaced and will not be called.
  m_callback = std::move(callback);
  WakeAnimator();
  animator->speed = 1;
  animator->SetTrigger(trigger);
}
void UIAnimatorManager::ResetTrigger(const std::string& trigger) {
  if (Animator* animator = Graph()) animator->ResetTrigger(trigger);
}
void UIAnimatorManager::SetFloat(const std::string& name, float value) {
  if (Animator* animator = Graph()) animator->SetFloat(name, value);
}

void UIAnimatorManager::FastForward(const std::string& trigger) {
  constexpr float AT_ONCE = 1000;
  Animator* animator = Graph();
  if (!animator) return;
  SetTrigger(trigger, [animator = Ref(animator)] {
    if (animator) animator->speed = 1;
  });
  // Has to follow SetTrigger, which sets the speed to 1.
  animator->speed = AT_ONCE;
}

void UIAnimatorManager::WakeAnimator() {
  SetEnabled(true);
  if (auto* animator = Get<Animator>()) animator->SetEnabled(true);
  m_animatorSleepSoon = false;
  // Until then OnFrame does not look, as the state from before the trigger may still stand at its
  // end.
  m_animatorSleepAt = GetClock().time + k_minAnimTime;
}
void UIAnimatorManager::SleepAnimator() {
  m_animatorSleepAt = 0;
  if (auto* animator = Get<Animator>()) animator->SetEnabled(false);
  SetEnabled(false);
}

void UIAnimatorManager::OnFrame() {
  Animator* animator = Graph();
  if (!animator || !animator->IsEnabled() || GetClock().time < m_animatorSleepAt) return;
  AnimatorState state = animator->Current();
  if (state.loops) return;
  if (m_animatorSleepSoon) {
    SleepAnimator();  // first: the callback may start the next clip
    if (auto callback = std::exchange(m_callback, {})) callback();
  } else if (!animator->IsBlending() && state.normalized >= 1) {
    // A clip found ended at 2 seconds puts the animator to sleep in the first frame from 2.25 on.
    m_animatorSleepSoon = true;
    m_animatorSleepAt = GetClock().time + k_minAnimTime;
  }
}
