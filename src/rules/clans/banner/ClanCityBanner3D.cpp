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
constexpr int POINTS = 48;  // of a flag's picture, each way
}  // namespace

void ClanCityBanner3D::OnStart() {
  Clan::OnChanged.Add(this, &ClanCityBanner3D::Refresh);
  Show(ClanBanner(""));
  Refresh();
}

void ClanCityBanner3D::Refresh() {
  const CityManager* manager = CityManager::Instance;
  std::shared_ptr<GameData> city = manager ? manager->entities.GetCityData() : nullptr;
  if (!city) city = CurrentGame::gameData;
  Show(ClanBanner(city ? city->bannerBase64 : ""));
}

void ClanCityBanner3D::Show(const ClanBanner& banner) {
  for (Object* flag : object->Children()) flag->SetActive(!banner.isEmpty);
  std::string code = banner.ToBase64();
  if (code.empty() || std::exchange(shown_, code) == code) return;
  auto picture = ClanBannerBlitter::GenerateTexture(banner, POINTS);
  for (ClothView* cloth : object->GetAllInChildren<ClothView>(true)) cloth->Show(*picture);
}
