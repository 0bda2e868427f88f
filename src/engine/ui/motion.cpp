/*
 * Builds the tweens and timelines that move, fade and scale rectangles. Fade, Move and Resize
 * change fields of the rectangle, while the slides and scales change the pose of its object, which
 * lies on top of the layout. Opening and closing stop what ran on the window before, and closing
 * leaves it inactive but with full scale and alpha.
 */
#include "engine/ui/motion.h"

#include "engine/paint/theme.h"
#include "engine/ui/words.h"

Tween Motion::Fade(Rect& rect, float alpha, float seconds) {
  Rect* r = &rect;
  return Tweens::To(
      rect, [r] { return r->alpha; }, [r](float v) { r->alpha = v; }, alpha, seconds);
}
Tween Motion::Move(Rect& rect, vec2 at, float seconds) {
  Rect* r = &rect;
  return Tweens::To(
      rect, [r] { return r->at; }, [r](vec2 v) { r->at = v; }, at, seconds);
}
Tween Motion::Resize(Rect& rect, vec2 size, float seconds) {
  Rect* r = &rect;
  return Tweens::To(
      rect, [r] { return r->size; }, [r](vec2 v) { r->size = v; }, size, seconds);
}
Tween Motion::SlideIn(Rect& rect, vec2 from, float seconds) {
  rect.object->SetLocalPosition({from, 0});
  return Tweens::MoveLocal(*rect.object, vec3(0), seconds);
}
Tween Motion::SlideOut(Rect& rect, vec2 to, float seconds) { return Tweens::MoveLocal(*rect.object, {to, 0}, seconds); }
Tween Motion::SlideTo(Rect& rect, vec2 middle, float seconds) {
  // The way still to go is added to the present local position: seen at 300, wanted at 500 and
  // already shifted by 20, it slides to a shift of 220.
  vec2 way = middle - rect.OnCanvas().Middle();
  const Rect* parent = rect.Parent();
  if (Language::IsRightToLeft() && !(parent && parent->fixedSides)) way.x = -way.x;  // as its poses are turned round
  return SlideOut(rect, vec2(rect.object->LocalPosition()) + way, seconds);
}

namespace {
constexpr float FADE_SHARE = 0.6f;  // of the time: the window is there before it has come to rest
}

Timeline Motion::Open(Rect& window) {
  const auto& m = Theme::Get().motion;
  return Grow(window, m.openFrom, m.open, m.open * FADE_SHARE);
}
Timeline Motion::Grow(Rect& window, float from, float seconds, float fadeSeconds) {
  // An earlier fade or closing left running would go on writing alpha or deactivate the window
  // just shown.
  Tweens::Kill(window);
  window.object->SetActive(true);
  window.object->SetLocalScale(vec3(from, from, 1));
  // Without a fade nothing would raise alpha from 0, so it starts at 1.
  window.alpha = fadeSeconds > 0 ? 0 : 1;
  Timeline line(window);
  // OutBack goes a little beyond full size before it settles. The fade is inserted at 0 to run
  // beside the scaling rather than after it.
  line.Append(Tweens::Scale(*window.object, vec3(1), seconds).Easing(Ease::OutBack));
  if (fadeSeconds > 0) line.Insert(0, Fade(window, 1, fadeSeconds));
  return line;
}

namespace {
Timeline ShrinkAway(Rect& window, float to, float seconds, Ease easing) {
  Tweens::Kill(window);
  Timeline line(window);
  line.Append(Tweens::Scale(*window.object, vec3(to, to, 1), seconds).Easing(easing));
  // Appended behind the scaling, so the window stays active until it has shrunk.
  line.Call([closed = &window] {
    closed->object->SetActive(false);
    // Whoever shows it again without a movement finds it whole.
    closed->object->SetLocalScale(vec3(1));
    closed->alpha = 1;
  });
  return line;
}
}  // namespace

Timeline Motion::Close(Rect& window) {
  const auto& m = Theme::Get().motion;
  Timeline line = ShrinkAway(window, m.openFrom, m.close, Ease::InCubic);
  // As long as the shrinking, so it does not outlast the window's being shown.
  line.Insert(0, Fade(window, 0, m.close).Easing(Ease::InCubic));
  return line;
}
// No fade here: InBack swells a little first, then the window shrinks to the given scale and is
// gone.
Timeline Motion::Shrink(Rect& window, float to, float seconds) { return ShrinkAway(window, to, seconds, Ease::InBack); }
