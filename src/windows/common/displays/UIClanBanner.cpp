/*
 * Keeps a banner's data and paints its layers as icons on top of each other, in the order in which
 * LayersOf gives them.
 */
#include "windows/common/displays/UIClanBanner.h"

#include "rules/clans/banner/ClanBannerArt.h"

DESCRIBE(UIClanBanner) {
  type.Base<Rect>();
  FIELDS(code);
}

void UIClanBanner::OnCreate() {
  Rect::OnCreate();
  if (!code.empty()) RefreshContent(code);
}

void UIClanBanner::RefreshContent(const ClanBanner& banner) { bannerData = banner; }
void UIClanBanner::RefreshContent(std::string_view base64Str) {
  bannerData = ClanBanner(base64Str);
  // A banner from a string is drawn in any case; one passed as ClanBanner keeps its own flag.
  bannerData.isEmpty = false;
}

void UIClanBanner::Draw(DrawContext& on) {
  if (bannerData.isEmpty) return;
  float side = std::min(on.area.w, on.area.h);
  // A square in the middle: 100 by 64 gives 64 by 64.
  Area area = Area::Around(on.area.Middle(), side, side);
  for (const auto& [icon, tint] : ClanBannerArt::LayersOf(bannerData))
    on.painter.Icon(icon, area, {tint, on.disabled ? 1.0f : 0.0f});
}
