/*
 * Sets tint and opacity of the object's view once, then leaves the opacity to a tween until the
 * component is disabled.
 */
#include "windows/fight/stage/ColorFade.h"

#include "engine/render/view.h"
#include "engine/world/tween.h"

DESCRIBE(ColorFade) {
  type.Base<Component>();
  FIELDS(initialColor, endAlpha, time);
}

void ColorFade::OnStart() {
  auto* view = Get<View>();
  if (!view) return;
  view->tint = Colour(initialColor.r - 1, initialColor.g - 1, initialColor.b - 1, 0);  // white leaves it as it is
  view->opacity = initialColor.a;
  Tweens::To(
      *view, [view] { return view->opacity; }, [view](float v) { view->opacity = v; }, endAlpha, time)
      .Loops(-1, true);
}

void ColorFade::OnDisable() {
  // The tween loops without end, so nothing but this stops it.
  if (auto* view = Get<View>()) Tweens::Kill(*view);
}
