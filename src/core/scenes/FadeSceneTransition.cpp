#include "core/scenes/FadeSceneTransition.h"

DESCRIBE(FadeSceneTransition) { type.Base<SceneTransition>(); }

void FadeSceneTransition::Show(float seconds, bool entering) {
  float share = seconds / Length(entering);
  canvasGr->alpha = entering ? share : 1 - share;
}
