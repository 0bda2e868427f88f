/*
 * Shows a change of a counter in two parts: the number itself pulses, and a separate text with the
 * signed difference floats up beside it and destroys itself. A change of 0 gives the pulse alone.
 * Gains and losses part ways after the common set-up: a gain starts large and fades late, a loss
 * fades from the start and also tints the number for a moment.
 */
#include "windows/fight/PointsChange.h"

#include "engine/base/figures.h"
#include "engine/ui/motion.h"
#include "engine/ui/text.h"
#include "engine/world/world.h"

namespace {
constexpr float PULSE_SCALE = 1.2f, PULSE_TIME = 0.2f;
constexpr float GAIN_RISES = 75, LOSS_RISES = 50, CHANGE_TIME = 1, GAIN_SCALE = 2;
}  // namespace

void ShowPointsChange(Rect& counter, Rect& number, float from, int change) {
  Tweens::Kill(*number.object, true);
  Tweens::Scale(*number.object, vec3(PULSE_SCALE, PULSE_SCALE, 1), PULSE_TIME).Loops(2, true);
  if (change == 0) return;
  Text& rising = World::Get().Create("change", counter.object).Add<Text>();
  rising.floats = true;
  rising.anchor = {vec2(0.75f, from), vec2(0.75f, from), vec2(0.5f)};
  rising.text = Signed(change);
  rising.style = "figure";
  rising.textSize = 36;
  rising.tone = change > 0 ? Tone::Gain : Tone::Loss;
  auto end = [&rising] { rising.object->Destroy(); };
  // The gain stays fully visible for the first 0.5 s and fades in the second, while it shrinks
  // from double size; the fade ends last, so it may destroy the text.
  if (change > 0) {
    Tweens::MoveLocal(*rising.object, {0, -GAIN_RISES, 0}, CHANGE_TIME).Easing(Ease::OutExpo);
    Motion::Fade(rising, 0, CHANGE_TIME / 2).Delay(CHANGE_TIME / 2).Easing(Ease::InExpo).OnComplete(end);
    rising.object->SetLocalScale(vec3(GAIN_SCALE, GAIN_SCALE, 1));
    Tweens::Scale(*rising.object, vec3(1), CHANGE_TIME);
    return;
  }
  Tweens::MoveLocal(*rising.object, {0, -LOSS_RISES, 0}, CHANGE_TIME).Easing(Ease::OutExpo);
  Motion::Fade(rising, 0, CHANGE_TIME).Easing(Ease::OutExpo).OnComplete(end);
  if (auto* text = dynamic_cast<Text*>(&number)) {
    text->tone = Tone::Loss;
    // The tint lasts 0.4 s, as long as the two loops of the pulse.
    Tweens::Wait(*text, 2 * PULSE_TIME, [text] { text->tone = Tone::Plain; });
  }
}
