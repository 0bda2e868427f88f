/*
 * Works out the darkness and the picture's height from the seconds gone, with a separate span for
 * each.
 */
#include "core/scenes/LoadingTransition.h"

#include "engine/world/tween.h"

DESCRIBE(LoadingTransition) {
  type.Base<SceneTransition>();
  FIELDS(backGround);
}

namespace {
constexpr float MOVE = 0.5f, FADE = 0.5f;
constexpr float FALL_STARTS = 0.55f, FADE_OUT_STARTS = 0.1f;

float Share(float seconds, float from, float length) { return std::clamp((seconds - from) / length, 0.0f, 1.0f); }
}  // namespace

void LoadingTransition::OnCreate() {
  SceneTransition::OnCreate();
  // Enter takes alpha 1 for covered and would skip the entrance, so the canvas starts at 0.
  canvasGr->alpha = 0;
}

void LoadingTransition::Show(float seconds, bool entering) {
  // Entering, the fall ends at 0.55 + 0.5 = 1.05, which is Length.
  float fallen = entering ? Eased(Ease::OutCubic, Share(seconds, FALL_STARTS, MOVE))
                          : 1 - Eased(Ease::InCubic, Share(seconds, 0, MOVE));
  canvasGr->alpha = entering ? Share(seconds, 0, FADE) : 1 - Share(seconds, FADE_OUT_STARTS, FADE);
  if (backGround) backGround->object->SetLocalPosition({0, -(1 - fallen) * backGround->Size().y, 0});
}
