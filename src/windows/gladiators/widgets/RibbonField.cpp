/*
 * Paints a rounded, bordered box in the theme's cinnabar fill. GetSurface names the same fill that
 * Draw uses, so the two have to be changed together.
 */
#include "windows/gladiators/widgets/RibbonField.h"

#include "engine/paint/theme.h"

DESCRIBE(RibbonField) { type.Base<Rect>(); }

const Fill* RibbonField::GetSurface() const { return &Theme::Get().fills.cinnabar; }

void RibbonField::Draw(DrawContext& on) {
  const Theme& theme = Theme::Get();
  const Fill& fill = theme.fills.cinnabar;
  on.painter.Box(on.area, {.radius = theme.sizes.cardRadius,
                           .top = fill.top,
                           .bottom = fill.bottom,
                           .border = theme.sizes.border,
                           .borderColour = theme.colours.ink});
}
