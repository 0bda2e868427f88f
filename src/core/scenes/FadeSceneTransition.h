#pragma once
#include "core/scenes/SceneTransition.h"

// Fades in and out. What takes longer is told after a moment.
class FadeSceneTransition : public SceneTransition {
 public:
  DESCRIBED_CLASS(FadeSceneTransition)

 protected:
  void OnFrame() override;
  float Length(bool entering) const override { return 0.5f; }
  void Show(float seconds, bool entering) override;

 private:
  Ref<Rect> underWay;
  float covered_ = 0;  // seconds
};
