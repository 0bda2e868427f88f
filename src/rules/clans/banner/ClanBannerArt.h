#pragma once
#include "data/clans/ClanBanner.h"
#include "engine/base/colour.h"
#include "engine/render/picture.h"

// What banners are made of: the pictures of assets/icons/banners and the colours of assets/banners/colours.csv.
namespace ClanBannerArt {
struct Layer {
  std::string icon;
  Colour tint;
};
// From below: cloth, pattern, sign, its details, border. What a code names and nobody drew is the first of its kind.
std::vector<Layer> LayersOf(const ClanBanner& banner);

int Shapes();
int Patterns();
int Icons();
const std::vector<Colour>& Colours();
}  // namespace ClanBannerArt

// Banners as pictures, for what is no window.
namespace ClanBannerBlitter {
std::shared_ptr<const Picture> GenerateTexture(const ClanBanner& banner, int resolution);
}
