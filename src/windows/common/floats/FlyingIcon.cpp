/*
 * Makes icons on a layer of their own in the canvas and moves them there by tweens.
 */
#include "windows/common/floats/FlyingIcon.h"

#include "engine/ui/canvas.h"
#include "engine/world/world.h"

namespace {
constexpr const char* LAYER = "Flying Icons";

// On the canvas as it is seen, whichever way the language runs.
Object& LayerOf(const Rect& nearby) {
  Object& canvas = *nearby.GetCanvas()->object;
  // One layer serves all icons of a canvas; it is found again by its name.
  if (Object* made = canvas.Find(LAYER)) return *made;
  Rect& layer = World::Get().Create(LAYER, &canvas).Add<Rect>();
  layer.anchor = {vec2(0), vec2(1), vec2(0)};
  layer.fixedSides = layer.inFront = true;
  layer.touch = Touch::None;
  return *layer.object;
}
}  // namespace

Image& FlyingIcon::Make(const Rect& nearby, const std::string& icon, float size, vec2 at) {
  Image& made = World::Get().Create(icon, &LayerOf(nearby)).Add<Image>();
  made.icon = icon;
  made.size = vec2(size);
  // Anchored to the layer's corner with the pivot in its middle, so the icon's place is its
  // centre.
  made.anchor = {vec2(0), vec2(0), vec2(0.5f)};
  made.at = at;
  return made;
}

Tween FlyingIcon::Fly(Image& icon, vec2 to, float seconds) {
  return Tweens::To(
      icon, [&icon] { return icon.at; }, [&icon](vec2 at) { icon.at = at; }, to, seconds);
}
