/*
 * Paints a named icon or a texture, whole or only in part, and tells the layout how large it would
 * like to be. Draw first fits the shape into the area, then narrows the painter by a sector or
 * clip, paints, and takes that limit off again. A texture goes before an icon where both are set.
 */
#include "engine/ui/image.h"

#include "engine/ui/words.h"

DESCRIBE(Image) {
  type.Base<Rect>();
  FIELDS(icon, tint, grey, shown, fills, keepsShape, turnsRound, radius);
}

namespace {
constexpr float USUAL_SIZE = 32;
}

void Image::SetTexture(TextureId texture, vec2 size, bool startsBelow) {
  texture_ = texture;
  textureSize_ = size;
  startsBelow_ = startsBelow;
}

void Image::Draw(DrawContext& on) {
  if (shown <= 0 || (icon.empty() && !texture_)) return;
  Area area = on.area;
  vec2 shape = texture_ ? textureSize_ : vec2(1);
  if (keepsShape && shape.x > 0 && shape.y > 0) {
    // The smaller scale lets both sides fit: a texture of 200 by 100 in an area of 80 by 80 is
    // scaled by 0.4 to 80 by 40. Icons count as square.
    float scale = std::min(area.w / shape.x, area.h / shape.y);
    area = Area::Around(area.Middle(), shape.x * scale, shape.y * scale);
  }
  // Each push below needs its pop after painting under the same condition, or what is painted next
  // would be cut, too.
  bool partly = shown < 1 && fills != Fills::Whole;
  if (partly && fills == Fills::Clock) on.painter.PushSector(area.Middle(), 0, 360 * shown);
  if (partly && fills == Fills::Up)
    on.painter.PushClip({area.x, area.y + area.h * (1 - shown), area.w, area.h * shown});
  if (partly && fills == Fills::Right)
    on.painter.PushClip(
        {Language::IsRightToLeft() ? area.x + area.w * (1 - shown) : area.x, area.y, area.w * shown, area.h});

  float pale = on.disabled ? 1 : grey;
  // A texture that starts below is read from 1 back to 0 in height, which turns it upright.
  if (texture_)
    on.painter.Picture(texture_, area, startsBelow_ ? Area{0, 1, 1, -1} : Area{0, 0, 1, 1}, tint, radius, pale);
  else
    on.painter.Icon(icon, area, {tint, pale, turnsRound && Language::IsRightToLeft()});

  if (partly && fills == Fills::Clock) on.painter.PopSector();
  if (partly && fills != Fills::Clock) on.painter.PopClip();
}

Rect::Wish Image::MeasureWidth() {
  float width = AsksForTexturesSize() ? textureSize_.x : USUAL_SIZE;
  return {width, width};
}
Rect::Wish Image::MeasureHeight(float width) {
  // Keeps the texture's proportions at the width given; an icon is as high as it is wide.
  float height = AsksForTexturesSize() && textureSize_.x > 0 ? width * textureSize_.y / textureSize_.x : width;
  return {height, height};
}
