#pragma once
#include "engine/world/component.h"

// Lets its rectangle appear each time it is shown, and then breathe.
class UIFadeInAndPulse : public Component {
 public:
  float m_delay = 0.5f, m_fadeTime = 1;  // seconds
  float m_frequency = 10;                // radians a second
  float m_amplitude = 0.035f;            // of its size
  bool m_wobble = false;                 // height and width take turns
  DESCRIBED_CLASS(UIFadeInAndPulse)

 protected:
  void OnEnable() override;
  void OnFrame() override;

 private:
  double m_startTime = 0;
};
