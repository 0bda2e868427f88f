/*
 * Fades the canvas in step with time and pulses a notice while the screen stays covered.
 */
#include "core/scenes/FadeSceneTransition.h"

DESCRIBE(FadeSceneTransition) {
  type.Base<SceneTransition>();
  FIELDS(underWay);
}

void FadeSceneTransition::OnFrame() {
  constexpr float A_MOMENT = 0.7f, APPEARS = 0.4f, BEAT = 3.5f, DEPTH = 0.25f;
  covered_ = IsCovered() ? covered_ + Step() : 0;
  if (underWay && covered_ > 0) {
    // The beat swings between 1 and 0.75: at covered_ 0.9 it is about 0.75, so alpha is 0.5 *
    // 0.75.
    float beat = 1 - DEPTH * (1 - std::cos(covered_ * BEAT)) / 2;
    underWay->alpha = std::clamp((covered_ - A_MOMENT) / APPEARS, 0.0f, 1.0f) * beat;
  }
  SceneTransition::OnFrame();  // which may be its last
}

void FadeSceneTransition::Show(float seconds, bool entering) {
  float share = seconds / Length(entering);
  canvasGr->alpha = entering ? share : 1 - share;
}
