#pragma once
#include "engine/ui/image.h"
#include "engine/world/tween.h"

// An icon on its way over the screen, to show where something goes. Whoever makes it ends it; so does its canvas.
namespace FlyingIcon {
// In the canvas of that rectangle, with its middle at that point.
Image& Make(const Rect& nearby, const std::string& icon, float size, vec2 at);
Tween Fly(Image& icon, vec2 to, float seconds);
}  // namespace FlyingIcon
