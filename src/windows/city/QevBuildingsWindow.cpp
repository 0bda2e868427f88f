/*
 * Lists the buildings of one category and starts placing the chosen one. The window turns a tab
 * index into a category, asks OfferConstructions for its offers and shows a QevConstructionInfo
 * for each. Such a row gives either price and build time or the reason why it can't be built. Its
 * button closes the windows and hands the template to the city's construction.
 */
#include "windows/city/QevBuildingsWindow.h"

#include "core/texts/VeltrinLocalization.h"
#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "engine/base/figures.h"
#include "engine/paint/theme.h"
#include "rules/city/CityManager.h"
#include "windows/city/AvailableBuildingsIcon.h"
#include "windows/common/prices/ResourceFollower.h"

DESCRIBE(QevConstructionInfo) {
  type.Base<Component>();
  FIELDS(iconBuild, tooltip, newSign, buildName, infoHowManyHave, infoTime, clock, labelHqRequired, duration, disable,
         disableIcon, buildButton);
}
DESCRIBE(QevBuildingsWindow) {
  type.Base<QevGridWindow>();
  FIELDS(constructionsInfo, bonus, bonusText);
}

namespace {
using State = ConstructionOffer::State;
// The tab index is the position in this array, 0 for RESOURCES up to 3 for DECORATION, so a new
// order here changes what the tabs list.
constexpr std::array CATEGORIES{BuildingCategories::RESOURCES, BuildingCategories::GLADIATORS,
                                BuildingCategories::GENERAL, BuildingCategories::DECORATION};

int BuildTimeBonus() {  // in percent
  const auto& game = CurrentGame::gameData;
  // 0.15 gives 15, and 0.004 rounds to 0, which the callers treat as no bonus.
  return game ? int(std::lrint(game->GetGlobalAccumulatedBonus(BonusTypes::BUILD_TIME, true) * 100)) : 0;
}
}  // namespace

void QevConstructionInfo::OnCreate() {
  buildButton->object->Get<VeltrinButton>()->OnClickEvent.Add(this, &QevConstructionInfo::OnClickHandler);
}

void QevConstructionInfo::Initialize(const ConstructionOffer& offer) {
  building = offer.kind;
  bool canBuild = offer.state == State::Buildable;
  tooltip->Initialize(*building);
  tooltip->object->SetActive(building->category != BuildingCategories::DECORATION || offer.isOfSeason);
  iconBuild->Show(*building, 1);
  iconBuild->grey = canBuild ? 0 : 1;
  // A decoration is special by its season, other kinds by being new. The look below still puts
  // Locked before either.
  bool isSpecial = building->category == BuildingCategories::DECORATION ? offer.isOfSeason : offer.isNew;
  Get<Surface>()->look = !canBuild ? SurfaceLook::Locked : isSpecial ? SurfaceLook::New : SurfaceLook::Card;
  // A free building wears the sign even when it can't be built, a new one only when it can. The
  // wording takes free first, then season, then new, but the colour follows the season alone: a
  // free seasonal one says _FREE on teal.
  newSign->object->SetActive(offer.isFree || (canBuild && offer.isNew));
  newSign->text = Words::Key(offer.isFree ? "_FREE" : offer.isOfSeason ? "SEASON" : "_NEW");
  newSign->fill = offer.isOfSeason ? "teal" : "cinnabar";
  buildName->text = building->GetLocalizedName();
  infoHowManyHave->text =
      std::to_string(offer.have) + " " + VeltrinLocalization::Get("_OF") + " " + std::to_string(offer.most);
  // A count of 0 is hidden when the kind can't be built; 2 of 5 would stay.
  infoHowManyHave->object->SetActive(canBuild || offer.have > 0);
  buildButton->object->SetActive(canBuild);
  disable->SetActive(!canBuild);
  duration->SetActive(canBuild);
  // What follows explains a refusal, where any state but Locked reads as all built.
  if (canBuild) return ShowPrice(offer);
  disableIcon->icon = offer.state == State::Locked ? "lock" : "city";
  labelHqRequired->text = offer.state == State::Locked
                              ? VeltrinLocalization::Get("HQ_LEVEL_REQUIRED", {std::to_string(offer.neededHq)})
                              : VeltrinLocalization::Get("ALL_BUILT");
}

void QevConstructionInfo::ShowPrice(const ConstructionOffer& offer) {
  infoTime->text = offer.seconds > 0 ? Veltrin::TaskManaging::Task::GetFormatedDate(offer.seconds)
                                     : VeltrinLocalization::Get("_INSTANT");
  bool isShorter = BuildTimeBonus() != 0;
  infoTime->tone = isShorter ? Tone::Bonus : Tone::Plain;
  clock->tint = isShorter ? Theme::Get().colours.bonusOnDark : Colour();  // it keeps its shades
  buildButton->Get<PriceTag>()->Show(offer.costs);
}

void QevConstructionInfo::Build() {
  // Taken before CloseAll, because clearing the grid may remove this row, while the template
  // stays.
  const Building& kind = *building;
  QevWindow::CloseAll();
  CityManager::Instance->construction.PlaceTempBuilding(kind);
}

void QevBuildingsWindow::Open(int category) {
  QevGridWindow::Open(category);
  RefreshTabsForBuildings();
}
void QevBuildingsWindow::LoadGrid(int category) {
  // An index outside 0 to 3 leaves rows and bonus untouched.
  if (category < 0 || category >= int(CATEGORIES.size())) return;
  constructionsInfo.Show(OfferConstructions(CATEGORIES[size_t(category)]),
                         [](QevConstructionInfo& info, const ConstructionOffer& offer) { info.Initialize(offer); });
  int percent = BuildTimeBonus();
  bonus->SetActive(percent != 0);
  bonusText->text = VeltrinLocalization::Get("_BONUS", {SignedPercent(percent / 100.0)});
}

void QevBuildingsWindow::RefreshTabsForBuildings() {
  for (auto* icon : object->GetAllInChildren<AvailableBuildingsIcon>(true)) icon->RefreshBuildings();
}

// Gives a pointer into the rows, or null; don't keep it past the next change of the grid.
QevConstructionInfo* QevBuildingsWindow::SearchBuildingInfo(const std::string& buildingName) {
  auto isSame = [](char a, char b) { return std::toupper(a) == std::toupper(b); };
  for (int i = 0; i < constructionsInfo.Count(); ++i) {
    const std::string& name = constructionsInfo[i].GetUnlocalizedBuildingName();
    // With both ends given, std::equal compares the lengths too: farm matches FARM but not
    // FARMYARD.
    if (std::equal(name.begin(), name.end(), buildingName.begin(), buildingName.end(), isSame))
      return &constructionsInfo[i];
  }
  return nullptr;
}
