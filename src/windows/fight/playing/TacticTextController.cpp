/*
 * Fades the text in or out, ending first whatever fade is still running.
 */
#include "windows/fight/playing/TacticTextController.h"

#include "engine/ui/motion.h"

DESCRIBE(TacticTextController) { type.Base<Component>(); }

void TacticTextController::Toggle(bool enable) {
  constexpr float FADE = 0.25f;
  Tweens::Kill(*Get<Rect>());
  Motion::Fade(*Get<Rect>(), enable ? 1.0f : 0.0f, FADE);
}
