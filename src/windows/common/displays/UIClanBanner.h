#pragma once
#include "data/clans/ClanBanner.h"
#include "engine/ui/rect.h"

// A clan's banner: <UIClanBanner name="uiClanBanner" size="64 64"/>. Who has made none gets the plain one.
class UIClanBanner : public Rect {
 public:
  std::string code;  // to begin with
  DESCRIBED_CLASS(UIClanBanner)

  void RefreshContent(const ClanBanner& banner);
  void RefreshContent(std::string_view base64Str);

 protected:
  void OnCreate() override;
  void Draw(DrawContext& on) override;

 private:
  ClanBanner bannerData{""};
};
