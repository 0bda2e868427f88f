#pragma once
#include "engine/paint/parts.h"

// What the components share among themselves.
namespace parts {
inline const Theme& T() { return Theme::Get(); }

// A place inside a component, counted from its start.
inline Area In(const Painter& painter, const Area& outer, const Area& inner) {
  Area placed = inner.Moved(outer.x, outer.y);
  if (painter.RightToLeft()) placed.x = outer.x + outer.w - inner.x - inner.w;
  return placed;
}
inline Area Square(vec2 middle, float side) { return Area::Around(middle, side, side); }

inline BoxStyle Surface(const Fill& fill, float radius, float border = 0, Colour colour = {}) {
  return {.radius = radius, .top = fill.top, .bottom = fill.bottom, .border = border, .borderColour = colour};
}
inline BoxStyle Plain(Colour colour, float radius, float border = 0, Colour borderColour = {}) {
  return {.radius = radius, .top = colour, .bottom = colour, .border = border, .borderColour = borderColour};
}
inline BoxStyle Frame(float radius, float border, Colour colour) {
  return {
      .radius = radius, .top = colour.Faded(0), .bottom = colour.Faded(0), .border = border, .borderColour = colour};
}
inline BoxStyle Under(BoxStyle box, const Shadow& shadow, float strength = 1) {
  box.shadowDown = shadow.down, box.shadowBlur = shadow.blur, box.shadow = shadow.colour.Faded(strength);
  return box;
}
inline TextStyle Sized(TextStyle style, float size, Colour colour) {
  style.size = size, style.colour = colour;
  return style;
}
inline TextStyle Outlined(TextStyle style, float width = 1.6f) {
  style.outline = width, style.outlineColour = T().colours.ink;
  return style;
}

// An icon and a word beside each other, as one in the middle of an area; the word shrinks when both are too wide.
void DrawPair(Painter& painter, const Area& area, std::string_view icon, float iconSize, std::string_view word,
              const TextStyle& style, float gap, const IconStyle& iconStyle = {}, int lines = 1);
void DrawHalo(Painter& painter, const Area& area, float radius, float width);
}  // namespace parts
