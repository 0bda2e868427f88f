#pragma once
#include "engine/anim/animator.h"

// Lets the animator beside it work only while it has something to show: it sleeps a moment after its clip has ended.
class UIAnimatorManager : public Component {
 public:
  static constexpr float k_minAnimTime = 0.25f;
  DESCRIBED_CLASS(UIAnimatorManager)

  // The callback comes once the clip that the trigger starts has ended; at once when there is nothing to play.
  void SetTrigger(const std::string& trigger, std::function<void()> callback = {});
  void ResetTrigger(const std::string& trigger);
  void SetFloat(const std::string& name, float value);
  void FastForward(const std::string& trigger);  // straight to the end
  void WakeAnimator();
  void SleepAnimator();

 protected:
  void OnFrame() override;

 private:
  Animator* Graph() const;  // none without a controller
  std::function<void()> m_callback;
  double m_animatorSleepAt = 0;
  bool m_animatorSleepSoon = false;
};
