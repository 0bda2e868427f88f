/*
 * Builds the merchant's window, one column for each kind of chest. Open() sorts the chests by
 * kind, and each column shows a bar for every currency its chests cost, and a button for every
 * chest. The bars follow changes of their own resource, while the badge counts the chests that can
 * be had for nothing right now.
 */
#include "windows/rewards/merchant/MerchantWindow.h"

#include "engine/base/figures.h"
#include "windows/common/tooltips/QevTooltipButton.h"

DESCRIBE(MerchantResourcesBarUpdate) {
  type.Base<ResourceFollower>();
  FIELDS(icon, value);
}
DESCRIBE(MerchantChestColumn) {
  type.Base<Component>();
  FIELDS(columnName, resources, chestButtons);
}
DESCRIBE(MerchantBadge) { type.Base<CountingBadge>(); }
DESCRIBE(MerchantWindow) {
  type.Base<QevWindow>();
  FIELDS(chestColumns);
}

void MerchantResourcesBarUpdate::Show(ResourceTypes resource) {
  // Set before the value is read, since UpdateResourceValues() and OnResources() both go by it.
  type = resource;
  auto* look = QevResourcesManager::Instance ? QevResourcesManager::Instance->GetResourceIcon(type) : nullptr;
  icon->icon = look ? look->sprite : "";
  if (auto* about = object->GetInChildren<SpecialResourceTooltipButton>(true)) about->resourceType = type;
  UpdateResourceValues();
}

void MerchantResourcesBarUpdate::UpdateResourceValues() {
  int held = QevResourcesManager::Instance ? QevResourcesManager::Instance->GetResource(type) : 0;
  // Hard coins stand without the sign: 12 of them read "12", 12 of another resource "x 12".
  value->text = (type == ResourceTypes::HARD_COIN ? "" : "x ") + Grouped(held);
}

// Needs at least one chest, as front() names the column; all of them share its kind.
void MerchantChestColumn::Initialize(const std::vector<const MerchantRewardGenerator*>& chests) {
  columnName->text = Words::Key("MERCHANT_" + EnumName(chests.front()->kindOfChest));
  std::vector<ResourceTypes> currencies;
  for (const MerchantRewardGenerator* chest : chests)
    for (const QevResourcesCollection& part : chest->GetChestCost())
      if (std::find(currencies.begin(), currencies.end(), part.type) == currencies.end())
        currencies.push_back(part.type);
  resources.Show(currencies, [](MerchantResourcesBarUpdate& bar, ResourceTypes type) { bar.Show(type); });
  chestButtons.Show(
      chests, [](MerchantChestButton& button, const MerchantRewardGenerator* chest) { button.Initialize(*chest); });
}

int MerchantBadge::Count() const {
  const auto& chests = MerchantRewardGenerator::GetAll();
  // Both must hold: of three free chests with one still waiting, two are counted.
  return int(std::count_if(chests.begin(), chests.end(),
                           [](auto& chest) { return chest.IsOfferAvailable() && chest.GetSecondsToWait() <= 0; }));
}

void MerchantWindow::Open() {
  QevWindow::Open();
  // The map puts the columns in the order of the KindOfChest values; within a column the chests
  // keep the order of GetAll(). The map ends with this call, but the pointers lead to the chests
  // of GetAll(), which the buttons go on using.
  std::map<KindOfChest, std::vector<const MerchantRewardGenerator*>> kinds;
  for (const MerchantRewardGenerator& chest : MerchantRewardGenerator::GetAll())
    kinds[chest.kindOfChest].push_back(&chest);
  chestColumns.Show(kinds, [](MerchantChestColumn& column, auto& kind) { column.Initialize(kind.second); });
}
