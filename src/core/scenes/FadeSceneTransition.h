#pragma once
#include "core/scenes/SceneTransition.h"

// Fades in and out.
class FadeSceneTransition : public SceneTransition {
 public:
  DESCRIBED_CLASS(FadeSceneTransition)

 protected:
  float Length(bool entering) const override { return 0.5f; }
  void Show(float seconds, bool entering) override;
};
