#pragma once
#include "core/scenes/SceneTransition.h"

// The splash screen itself: it covers already, and fades when the game is ready.
class SplashToGameTransition : public SceneTransition {
 public:
  DESCRIBED_CLASS(SplashToGameTransition)

 protected:
  float Length(bool entering) const override { return entering ? 0 : 0.5f; }
  void Show(float seconds, bool entering) override;

 private:
  float from_ = 1;
};
