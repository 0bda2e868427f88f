/*
 * Keeps one colour over the screen and moves it towards a target. A fade is just a target and a
 * rate per second, which OnFrame applies until the alpha arrives; a flash is a routine that sets
 * two such fades in turn. The overlay is created with the first colour that can be seen and
 * destroyed with this component.
 */
#include "windows/fight/stage/camera/CameraFade.h"

#include "engine/world/world.h"

DESCRIBE(CameraFade) {
  type.Base<Component>();
  FIELDS(compensateTimeScale);
}
DESCRIBE(ColourOverlay) { type.Base<Canvas>(); }

namespace {
constexpr int ABOVE_WINDOWS = 1000;
constexpr float SLOWEST = 0.01f;  // a stage that stands still would never end a fade

Colour FromVec(vec4 v) { return {v.r, v.g, v.b, v.a}; }
}  // namespace

void ColourOverlay::Draw(DrawContext& on) {
  if (colour.a <= 0) return;
  BoxStyle style;
  style.top = style.bottom = colour;
  on.painter.Box(on.area, style);
}

// At half stage speed this gives 2; below SLOWEST it stays at 100.
float CameraFade::TimeFactor() const {
  return compensateTimeScale ? 1 / std::max(SLOWEST, World::Get().stageSpeed) : 1;
}

void CameraFade::SetScreenOverlayColor(Colour newScreenOverlayColor) {
  current_ = newScreenOverlayColor;
  if (!overlay_) {
    if (current_.a <= 0) return;
    Object& root = World::Get().Create("Screen overlay");
    overlay_ = root.Add<ColourOverlay>();
    overlay_->order = ABOVE_WINDOWS;
  }
  overlay_->colour = current_;
}

void CameraFade::FadeTo(Colour target, float seconds) {
  target_ = target;
  // The lower bound keeps a fade of no length from dividing by zero.
  perSecond_ = (target.Vec() - current_.Vec()) / std::max(seconds, 1e-3f);
}

void CameraFade::StartFade(Colour newScreenOverlayColor, float fadeDuration) {
  compensateTimeScale = false;
  if (fadeDuration <= 0)
    SetScreenOverlayColor(newScreenOverlayColor);
  else
    FadeTo(newScreenOverlayColor, fadeDuration);
}

void CameraFade::ScreenFlash(Colour colour, float fadeInTime, float timeOnColor, float fadeOutTime, bool compensate) {
  // A flash still under way would otherwise start its fade out in the middle of the new one.
  StopRoutines();
  compensateTimeScale = compensate;
  StartRoutine(Flash(colour, fadeInTime, timeOnColor, fadeOutTime));
}

Routine CameraFade::Flash(Colour colour, float fadeInTime, float timeOnColor, float fadeOutTime) {
  FadeTo(colour, fadeInTime * TimeFactor());
  co_await Seconds(timeOnColor);
  FadeTo(colour.Faded(0), fadeOutTime * TimeFactor());
}

void CameraFade::OnFrame() {
  // A rate of zero means that no fade runs.
  if (perSecond_ == vec4(0)) return;
  float step = Step() * TimeFactor();
  if (std::abs(current_.a - target_.a) <= std::abs(perSecond_.a) * step) {
    perSecond_ = vec4(0);
    // Sets the exact target, so no rounding or overshoot is left behind.
    SetScreenOverlayColor(target_);
  } else {
    SetScreenOverlayColor(FromVec(current_.Vec() + perSecond_ * step));
  }
}

void CameraFade::OnDestroy() {
  if (overlay_) overlay_->object->Destroy();
}
