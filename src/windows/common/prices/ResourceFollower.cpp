/*
 * Keeps prices and purses in step with the player's resources while they are enabled. OnEnable
 * enters a follower in the shared list seen_ and subscribes it to the manager, and OnDisable
 * undoes both; GetSeenCurrencies reads that list to tell which resources matter on the screen.
 * Sells remembers what a button sells and lets the button rest when that becomes something else or
 * dearer, so that a press meant for the old offer doesn't pay for the new one.
 */
#include "windows/common/prices/ResourceFollower.h"

#include <set>

#include "engine/base/figures.h"
#include "windows/common/QevWindow.h"

DESCRIBE(ResourceFollower) { type.Base<Component>(); }
DESCRIBE(PriceTag) { type.Base<ResourceFollower>(); }
DESCRIBE(ResourcePurse) {
  type.Base<ResourceFollower>();
  FIELDS(types, inHeader, shopSource);
}

void ResourceFollower::OnEnable() {
  // The list holds bare pointers, so OnDisable has to take this one out again.
  seen_.push_back(this);
  Rest();
  auto& manager = QevResourcesManager::Instance;
  if (!manager) return;
  manager->OnResourcesModified.Add(this, &ResourceFollower::OnModified);
  // Whoever comes back from the shop holds more.
  if (!sold_.empty())
    for (ResourceTypes type : Currencies()) OnResources(type);
}
void ResourceFollower::OnDisable() {
  std::erase(seen_, this);
  if (auto& manager = QevResourcesManager::Instance)
    manager->OnResourcesModified.Remove(this, &ResourceFollower::OnModified);
}

void ResourceFollower::Rest() {
  VeltrinButton* button = Get<VeltrinButton>();
  // Only a button that costs hard coins rests; other prices can be pressed at once.
  if (button && hardCoins_ > 0) button->Rest(VeltrinButton::FIRST_LOOK);
}
void ResourceFollower::Sells(const std::string& what, int hardCoins) {
  // For the same thing, 20 after 15 is new and 15 after 20 is not. wasDear has to be read before
  // hardCoins_ is written over.
  bool isNew = what != sold_ || hardCoins > hardCoins_, wasDear = hardCoins_ > 0;
  sold_ = what;
  hardCoins_ = hardCoins;
  if (!isNew) return;
  if (VeltrinButton* button = Get<VeltrinButton>(); button && wasDear && hardCoins == 0)
    button->Rest();  // no longer: there is nothing to lose
  else
    Rest();
}
void ResourceFollower::Sells(const std::string& what, const CostList& costs) {
  std::string all = what;
  int hardCoins = 0;
  for (const Cost& cost : costs) {
    // The amounts become part of the name, so 100 gold turning into 90 counts as another sale,
    // though hard coins play no part in it.
    all += EnumName(cost.type) + std::to_string(cost.quantity);
    if (cost.type == ResourceTypes::HARD_COIN) hardCoins += cost.quantity;
  }
  Sells(all, hardCoins);
}

void ResourcePurse::OnEnable() {
  ResourceFollower::OnEnable();
  // The flag adds 1 or 0, and OnDisable takes the same off again. It must not change in between,
  // or the count stays wrong.
  highWindows_ += inHeader;
  if (!shopSource.empty()) shownSource_ = shopSource;
}
void ResourcePurse::OnDisable() {
  ResourceFollower::OnDisable();
  highWindows_ -= inHeader;
  if (!shopSource.empty()) shownSource_.clear();
}

std::vector<ResourceTypes> ResourceFollower::TypesOf(const CostList& costs) {
  std::vector<ResourceTypes> types;
  for (const Cost& cost : costs)
    if (cost.quantity > 0) types.push_back(cost.type);
  return types;
}
std::vector<ResourceTypes> ResourceFollower::GetSeenCurrencies() {
  // The set leaves each type once, in the order of the enum, however many followers show it.
  // Followers outside a window are passed over.
  std::set<ResourceTypes> all;
  for (ResourceFollower* follower : seen_)
    if (follower->object->GetInParents<QevWindow>())
      for (ResourceTypes type : follower->Currencies()) all.insert(type);
  return {all.begin(), all.end()};
}

std::string ResourceFollower::IconOf(ResourceTypes type) {
  const QevResourcesIcons* icon = QevResourcesManager::Instance->GetResourceIcon(type);
  return icon ? icon->sprite : "";
}
PriceLabel ResourceFollower::PriceOf(const Cost& cost) {
  // The last value tells that the player holds less than the cost: 40 held against 50 is lacking,
  // 50 against 50 is not.
  return {IconOf(cost.type), Grouped(cost.quantity),
          QevResourcesManager::Instance->GetResource(cost.type) < cost.quantity};
}

void PriceTag::Show(CostList costs, bool isPaid) {
  costs_ = std::move(costs);
  isPaid_ = isPaid;
  auto& prices = Get<Button>()->prices;
  prices.clear();
  for (const Cost& cost : costs_) {
    if (cost.quantity <= 0) continue;
    prices.push_back(PriceOf(cost));
    // What isn't to be paid is never marked as lacking, however little the player holds.
    prices.back().lacking &= isPaid;
  }
}
