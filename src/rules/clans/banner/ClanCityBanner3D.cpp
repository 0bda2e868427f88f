/*
 * Paints the banner of a city's clan on the flags below this object, at the start and whenever the
 * clan changes. Refresh picks whose banner it is, and Show hides or shows the flags and repaints
 * the cloths when the banner's code is a new one.
 */
#include "rules/clans/banner/ClanCityBanner3D.h"

#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "engine/render/cloth_view.h"
#include "engine/world/object.h"
#include "rules/city/CityManager.h"
#include "rules/clans/Clan.h"
#include "rules/clans/banner/ClanBannerArt.h"

DESCRIBE(ClanCityBanner3D) { type.Base<Component>(); }

namespace {
constexpr int POINTS = 144;  // of a flag's picture, each way
constexpr int STRETCH = 3;   // of one colour in a line; blends are shorter

// A cloth is made of stretches of one colour: what blends two of them at an edge becomes the one that is nearer.
void SharpenEdges(Picture& picture) {
  using Point = std::array<uint8_t, 4>;
  // Colours are counted over the whole line, and what is rarer than STRETCH is replaced by the
  // nearest of the rest, by squared distance over all four channels. In a grey line of 10, 10, 10,
  // 120, 200, 200, 200 the 120 becomes 200, being 80 away instead of 110.
  for (int y = 0; y < picture.height; ++y) {
    auto line = std::span(reinterpret_cast<Point*>(picture.rgba.data()), picture.rgba.size() / 4)
                    .subspan(size_t(y * picture.width), size_t(picture.width));
    std::map<Point, int> colours;
    for (const Point& point : line) ++colours[point];
    std::erase_if(colours, [](const auto& colour) { return colour.second < STRETCH; });
    // A line of nothing but rare colours has none to choose from and stays as it is.
    if (colours.empty()) continue;
    for (Point& point : line) {
      auto distance = [&](const auto& colour) {
        int sum = 0;
        for (size_t i = 0; i < 4; ++i) sum += (colour.first[i] - point[i]) * (colour.first[i] - point[i]);
        return sum;
      };
      point = std::ranges::min_element(colours, {}, distance)->first;
    }
  }
}
}  // namespace

void ClanCityBanner3D::OnStart() {
  Clan::OnChanged.Add(this, &ClanCityBanner3D::Refresh);
  Show(ClanBanner(""));
  Refresh();
}

// Without a city manager or its city data, the flags show the player's own banner.
void ClanCityBanner3D::Refresh() {
  const CityManager* manager = CityManager::Instance;
  std::shared_ptr<GameData> city = manager ? manager->entities.GetCityData() : nullptr;
  if (!city) city = CurrentGame::gameData;
  Show(ClanBanner(city ? city->bannerBase64 : ""));
}

void ClanCityBanner3D::Show(const ClanBanner& banner) {
  for (Object* flag : object->Children()) flag->SetActive(!banner.isEmpty);
  std::string code = banner.ToBase64();
  // Painting is costly, so the same code again ends here, after the flags were switched. An empty
  // code leaves shown_ alone, as the cloths still carry that picture.
  if (code.empty() || std::exchange(shown_, code) == code) return;
  Picture picture = *ClanBannerBlitter::GenerateTexture(banner, POINTS);
  SharpenEdges(picture);
  for (ClothView* cloth : object->GetAllInChildren<ClothView>(true)) cloth->Show(picture);
}
