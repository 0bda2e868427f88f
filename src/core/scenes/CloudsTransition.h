#pragma once
#include "core/scenes/SceneCover.h"
#include "core/scenes/SceneTransition.h"

// Clouds gather from both sides and part again.
class CloudsTransition : public SceneTransition {
 public:
  Ref<SceneCover> clouds;
  DESCRIBED_CLASS(CloudsTransition)

 protected:
  float Length(bool) const override { return 0.4f; }
  void Show(float seconds, bool entering) override;
  bool IsCovered() const override { return clouds && clouds->closed == 1; }
};
