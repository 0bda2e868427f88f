/*
 * Fades the splash screen out linearly as the cover opens.
 */
#include "core/scenes/SplashToGameTransition.h"

DESCRIBE(SplashToGameTransition) { type.Base<SceneTransition>(); }

void SplashToGameTransition::Show(float seconds, bool entering) {
  if (entering) return;
  // From an alpha of 0.8, a quarter second gives 0.8 * (1 - 0.25 / 0.5) = 0.4.
  if (seconds == 0) from_ = canvasGr->alpha;
  canvasGr->alpha = from_ * (1 - seconds / Length(false));
}
