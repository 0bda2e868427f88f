#pragma once
#include "core/scenes/SceneCover.h"
#include "core/scenes/SceneTransition.h"

// Clouds gather from both sides and part again.
class CloudsTransition : public SceneTransition {
 public:
  Ref<SceneCover> clouds;
  Ref<Rect> loadingThumbnail;  // turns until the new scene is ready
  DESCRIBED_CLASS(CloudsTransition)

 protected:
  float Length(bool) const override { return 0.4f; }
  void Show(float seconds, bool entering) override;
  bool IsCovered() const override { return clouds && clouds->closed == 1; }
  void OnFrame() override;

 private:
  float turned_ = 0;
};
