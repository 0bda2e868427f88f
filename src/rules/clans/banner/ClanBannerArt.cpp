/*
 * Turns a banner's numbers into named, tinted pictures and paints those over each other into one.
 * LayersOf checks the numbers against the pictures and colours that exist, and GenerateTexture
 * blends its layers in the order given. The counts and the colours are read from the assets at
 * first use and kept from then on.
 */
#include "rules/clans/banner/ClanBannerArt.h"

#include "engine/base/log.h"
#include "engine/files/assets.h"
#include "engine/paint/drawn.h"

namespace {
struct BannerColour {
  std::string name;
  Colour value;
  DESCRIBED(BannerColour)
};
DESCRIBE(BannerColour) { FIELDS(name, value); }

constexpr int NARROW_SHAPES[] = {7, 12};  // whose edge cuts the sign too

// Counts up from 0 to the first missing picture, so the numbers must have no gap: with shape-0,
// shape-1 and shape-3 the count is 2.
int CountOf(const std::string& kind) {
  int count = 0;
  while (Assets::Exists("icons/banners/" + kind + "-" + std::to_string(count))) ++count;
  return count;
}

int Known(int index, int count, const char* what) {
  if (index < count) return index;
  Log::Warning("No banner {0} for index {1}", what, index);
  return 0;
}

// A number past the end takes the last colour, unlike a picture, which falls back to the first.
Colour ColourOf(int index) {
  const auto& all = ClanBannerArt::Colours();
  return all.empty() ? Colour{} : all[size_t(std::min(index, int(all.size()) - 1))];
}
}  // namespace

int ClanBannerArt::Shapes() {
  static const int count = CountOf("shape");
  return count;
}
int ClanBannerArt::Patterns() {
  static const int count = CountOf("pattern");
  return count;
}
int ClanBannerArt::Icons() {
  static const int count = CountOf("sign");
  return count;
}

const std::vector<Colour>& ClanBannerArt::Colours() {
  static const std::vector<Colour> all = [] {
    std::vector<Colour> read;
    for (const BannerColour& colour : Assets::LoadTable<BannerColour>("banners/colours")) read.push_back(colour.value);
    return read;
  }();
  return all;
}

std::vector<ClanBannerArt::Layer> ClanBannerArt::LayersOf(const ClanBanner& banner) {
  int shape = Known(banner.shape, Shapes(), "shape");
  // The part after "|" names the shape that cuts a picture. With shape 7 and sign 3 the sign is
  // "banners/sign-3|banners/shape-7"; with shape 4 it is just "banners/sign-3".
  std::string cut = "|banners/shape-" + std::to_string(shape);
  std::string pattern = "banners/pattern-" + std::to_string(Known(banner.pattern, Patterns(), "pattern"));
  std::string sign = "banners/sign-" + std::to_string(Known(banner.icon, Icons(), "icon"));
  std::string edge = std::ranges::count(NARROW_SHAPES, shape) ? cut : "";
  return {{cut.substr(1), ColourOf(banner.patternSwatch1)},
          {pattern + cut, ColourOf(banner.patternSwatch2)},
          {sign + edge, ColourOf(banner.iconSwatch1)},
          {sign + "-2" + edge, ColourOf(banner.iconSwatch2)},
          {"banners/trim-" + std::to_string(shape), ColourOf(banner.trimSwatch)}};
}

std::shared_ptr<const Picture> ClanBannerBlitter::GenerateTexture(const ClanBanner& banner, int resolution) {
  auto made = std::make_shared<Picture>();
  made->width = made->height = resolution;
  made->rgba.resize(size_t(resolution) * resolution * 4);
  if (banner.isEmpty) return made;
  for (const auto& [icon, tint] : ClanBannerArt::LayersOf(banner)) {
    Picture layer = DrawnShapes::Drawn(icon, resolution, resolution);
    const float by[] = {tint.r, tint.g, tint.b, 1};
    for (size_t i = 0; i < made->rgba.size() && i < layer.rgba.size(); ++i) {
      // Setting the two lowest bits of the index leads to the alpha of the same point. The layer's
      // colours are added without being multiplied by it, so they must hold it already. With a
      // tint of 1, a value of 64 at alpha 128 over 200 gives 64 + 99.6 + 0.5, stored as 164.
      float kept = 1 - float(layer.rgba[i | 3]) / 255;
      made->rgba[i] = uint8_t(std::min(255.0f, float(layer.rgba[i]) * by[i & 3] + float(made->rgba[i]) * kept + 0.5f));
    }
  }
  return made;
}
