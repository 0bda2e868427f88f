#pragma once
#include "engine/world/component.h"

class Rect;

// Flashes a glow once, each time it is shown.
class UIGlowFlashAnim : public Component {
 public:
  float m_duration = 1;   // seconds
  float m_fade = 0.2f;    // of the duration, at each end
  float m_scale = 0.33f;  // that it starts with
  DESCRIBED_CLASS(UIGlowFlashAnim)

 protected:
  void OnEnable() override;
  void OnFrame() override;

 private:
  Ref<Rect> m_targetGroup;  // the glow
  double m_startTime = 0;
};
