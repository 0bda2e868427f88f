/*
 * Draws a turning ring in place of a picture until there is one. Enabling or a reset starts the
 * wait, and OnFrame ends it as soon as a texture is set; hiding ends it too and takes the picture
 * away.
 */
#include "windows/common/thumbnails/RenderTextureImage.h"

#include "engine/paint/painter.h"
#include "engine/world/tween.h"
#include "engine/world/world.h"

DESCRIBE(RenderTextureImage) {
  type.Base<Image>();
  FIELDS(showLoading);
}

void RenderTextureImage::ShowLoading() {
  // A second call while it waits keeps the start time, so the ring doesn't jump back.
  if (Texture() || isLoading_ || !showLoading) return;
  isLoading_ = true;
  loadsSince_ = World::Get().screen.time;
}
void RenderTextureImage::Hide() {
  isLoading_ = false;
  SetTexture(0, vec2(0));
}
void RenderTextureImage::Remove(bool reset) {
  Hide();
  if (reset) ShowLoading();
}
void RenderTextureImage::OnFrame() {
  if (Texture()) isLoading_ = false;
}

// A ring that grows clockwise from the top and then goes the same way.
void RenderTextureImage::Draw(DrawContext& on) {
  if (!isLoading_) return Image::Draw(on);
  constexpr float SIDE = 40, SECONDS = 0.9f;
  float side = std::min({SIDE, on.area.w * 0.6f, on.area.h * 0.6f});
  double turns = (World::Get().screen.time - loadsSince_) / SECONDS;
  float way = float(turns - std::floor(turns));
  bool grows = int64_t(turns) % 2 == 0;
  // Even turns move the end, odd ones the start: after 0.45 seconds the sector spans 0 to 45
  // degrees, after 1.35 seconds 315 to 360.
  float from = grows ? 0 : 360 * Eased(Ease::OutCubic, way), to = grows ? 360 * Eased(Ease::InCubic, way) : 360;
  on.painter.PushSector(on.area.Middle(), from, to);
  on.painter.Icon("refresh", Area::Around(on.area.Middle(), side, side), {Colour(1, 1, 1, 0.6f)});
  on.painter.PopSector();
}
