/*
 * Looks up the bar's value in the gradient at each late frame and sets the fill.
 */
#include "windows/common/displays/SliderColorChanger.h"

#include "engine/ui/display.h"

DESCRIBE(SliderColorChanger) {
  type.Base<Component>();
  FIELDS(gradientSO);
}

void SliderColorChanger::OnLateFrame() {
  Bar* bar = Get<Bar>();
  if (bar && gradientSO) bar->fill = gradientSO->At(bar->value);
}
