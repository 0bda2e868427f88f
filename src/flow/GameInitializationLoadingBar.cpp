#include "flow/GameInitializationLoadingBar.h"

#include "engine/ui/display.h"
#include "flow/GameFSM.h"

DESCRIBE(GameInitializationLoadingBar) { type.Base<Component>(); }

// One that takes over from another goes on where that one stood.
void GameInitializationLoadingBar::OnEnable() {
  mySlider = Get<Bar>();
  if (!mySlider) return;
  mySlider->value = progress_ =
      GameFSM::Instance ? std::min(GameFSM::Instance->startUp.InitializationProgress(), 1.0f) : 0;
  mySlider->Jump();
  InitBoostrap::OnInitializationProgressChange.Add(this, &GameInitializationLoadingBar::Show);
}

void GameInitializationLoadingBar::OnDisable() { InitBoostrap::OnInitializationProgressChange.RemoveAll(this); }

void GameInitializationLoadingBar::Show(float progress) {
  progress_ = std::clamp(progress, 0.0f, 1.0f);
  mySlider->value = progress_ > 0 ? std::max(mySlider->value, progress_) : 0;
}

// The very first start measures the device for some seconds before its first step is done: meanwhile the bar goes on by
// itself, ever slower.
void GameInitializationLoadingBar::OnFrame() {
  constexpr float AS_FAR_AS = 0.8f, SECONDS = 3;
  if (!mySlider || progress_ > 0) return;
  mySlider->value += (AS_FAR_AS - mySlider->value) * std::min(1.0f, Step() / SECONDS);
  mySlider->Jump();
}
