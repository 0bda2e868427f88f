#pragma once
#include "engine/ui/rect.h"
#include "engine/world/tween.h"

// Movements of rectangles; those of the look have their times from the theme.
namespace Motion {
Timeline Open(Rect& window);   // fades in and grows to its size
Timeline Close(Rect& window);  // and is deactivated at the end
// The same with times of their own; without any to fade it is there at once.
Timeline Grow(Rect& window, float from, float seconds, float fadeSeconds = 0);
Timeline Shrink(Rect& window, float to, float seconds);

Tween Fade(Rect& rect, float alpha, float seconds);
Tween Move(Rect& rect, vec2 at, float seconds);  // its place in the layout
Tween Resize(Rect& rect, vec2 size, float seconds);
// Over its place in the layout, without disturbing its neighbours: in from there, or out to it.
Tween SlideIn(Rect& rect, vec2 from, float seconds);
Tween SlideOut(Rect& rect, vec2 to, float seconds);
Tween SlideTo(Rect& rect, vec2 middle, float seconds);  // out until its middle is at that place of the canvas
}  // namespace Motion
