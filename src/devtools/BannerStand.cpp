// A clan's banner from its nine numbers, as flags and messages show it.
#include "devtools/Cheats.h"
#include "devtools/Panel.h"
#include "engine/base/plain_text.h"
#include "engine/ui/image.h"
#include "rules/clans/Clan.h"
#include "rules/clans/banner/ClanBannerArt.h"

namespace {
constexpr int RESOLUTION = 256;

// Holds the banner being edited and the texture last made from it. The image is given just the
// texture's id and size, so target has to keep the texture alive after Test returns.
struct TestBannerBlit {
  ClanBanner testData;
  std::shared_ptr<const PictureTexture> target;

  void Test(Image& in) {
    target = std::make_shared<PictureTexture>(*ClanBannerBlitter::GenerateTexture(testData, RESOLUTION));
    in.SetTexture(target->Id(), target->Size());
  }
};
// The rows and the preview share this one banner. It is made on first use and keeps its numbers
// until the program ends.
TestBannerBlit& TheBanner() {
  static TestBannerBlit banner;
  return banner;
}

// One further, and the first again after the last.
Panel::Row NumberRow(const char* label, int ClanBanner::*number, int count) {
  auto step = [=](int by) {
    int& value = TheBanner().testData.*number;
    // Adding count keeps the remainder from going negative: with 5 shapes, one back from 0 is (0 -
    // 1 + 5) % 5 = 4. This holds as long as the value is already between 0 and count - 1.
    value = (value + by + count) % count;
  };
  return {label,
          [=] { return std::to_string(TheBanner().testData.*number); },
          {{"-", [=] { step(-1); }}, {"+", [=] { step(1); }}},
          [=](const std::string& text) {
            int wanted;
            // Typed numbers don't wrap round as the buttons do. The banner is written after the
            // check, so a refused text leaves it as it was.
            if (!ReadNumber(text, wanted) || wanted < 0 || wanted >= count)
              throw Cheats::Fault{"it goes from 0 to " + std::to_string(count - 1)};
            TheBanner().testData.*number = wanted;
          }};
}

std::vector<Panel::Row> BannerRows() {
  // One count serves the four colour rows, since their swatches index the same list.
  int colours = int(ClanBannerArt::Colours().size());
  return {{"Code",
           [] { return TheBanner().testData.ToBase64(); },
           {{"The clan's",
             [] {
               // Must come before Clan::Current() is dereferenced on the next line.
               if (!Clan::HasClan()) throw Cheats::Fault{"the player has no clan"};
               TheBanner().testData = ClanBanner(Clan::Current()->bannerBase64);
             }}},
           [](const std::string& text) { TheBanner().testData.Setup(text); }},
          NumberRow("Shape", &ClanBanner::shape, ClanBannerArt::Shapes()),
          NumberRow("Its colour", &ClanBanner::patternSwatch1, colours),
          NumberRow("Pattern", &ClanBanner::pattern, ClanBannerArt::Patterns()),
          NumberRow("Its colour", &ClanBanner::patternSwatch2, colours),
          NumberRow("Sign", &ClanBanner::icon, ClanBannerArt::Icons()),
          NumberRow("Its colour", &ClanBanner::iconSwatch1, colours),
          NumberRow("Its details", &ClanBanner::iconSwatch2, colours),
          NumberRow("Border", &ClanBanner::trimSwatch, colours)};
}

const Panel::Entry banner{"Banner", BannerRows, [](Image& in) { TheBanner().Test(in); }};
}  // namespace
