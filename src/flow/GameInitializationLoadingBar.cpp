/*
 * Copies the start-up's progress into a bar for as long as the component is enabled, listening to
 * the event that InitBoostrap raises at each counted step.
 */
#include "flow/GameInitializationLoadingBar.h"

#include "engine/ui/display.h"
#include "flow/GameFSM.h"

DESCRIBE(GameInitializationLoadingBar) { type.Base<Component>(); }

// One that takes over from another goes on where that one stood.
void GameInitializationLoadingBar::OnEnable() {
  mySlider = Get<Bar>();
  if (!mySlider) return;
  Show(GameFSM::Instance ? GameFSM::Instance->startUp.InitializationProgress() : 0);
  mySlider->Jump();
  // Subscribed only once a bar has been found, because Show uses mySlider unchecked.
  InitBoostrap::OnInitializationProgressChange.Add(this, &GameInitializationLoadingBar::Show);
}

void GameInitializationLoadingBar::OnDisable() { InitBoostrap::OnInitializationProgressChange.RemoveAll(this); }

void GameInitializationLoadingBar::Show(float progress) { mySlider->value = std::clamp(progress, 0.0f, 1.0f); }
