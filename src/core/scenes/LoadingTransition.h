#pragma once
#include "core/scenes/SceneTransition.h"

// The screen darkens, and a picture falls into view.
class LoadingTransition : public SceneTransition {
 public:
  Ref<Rect> backGround;
  DESCRIBED_CLASS(LoadingTransition)

 protected:
  float Length(bool entering) const override { return entering ? 1.05f : 0.65f; }
  void Show(float seconds, bool entering) override;
  void OnCreate() override;
};
