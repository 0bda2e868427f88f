/*
 * Adds up the price of new looks. Each tint or style either takes a free wildcard or raises the
 * uses or hard coins, and ToOffer turns the sum into an offer that carries a refusal while tints
 * are missing.
 */
#include "rules/looks/LooksCost.h"

#include "data/player/BelongingsRecords.h"
#include "data/player/CurrentGame.h"
#include "data/resources/QevResourcesManager.h"

bool LooksCost::LacksTints() const {
  return std::any_of(tints.begin(), tints.end(), [](const Tint& tint) { return tint.missing > 0; });
}

int LooksCost::Owned(const TintReward& tint) {
  for (const TintInventoryItem& owned : CurrentGame::Belongings().inventoryOfTints)
    if (owned.key == tint.key) return owned.uses;
  return 0;
}

int LooksCost::FreeWildcards() const {
  QevResourcesManager* resources = QevResourcesManager::Instance;
  return resources ? resources->GetResource(ResourceTypes::CUSTOMIZATION_WILDCARD) - wildcards : 0;
}

void LooksCost::AddTint(const TintReward& tint) {
  auto found = std::find_if(tints.begin(), tints.end(), [&](const Tint& entry) { return entry.tint == &tint; });
  int uses = found == tints.end() ? 0 : found->uses;
  // Owned uses go first, then wildcards, and what neither covers is missing. With one use owned
  // and one wildcard, adding the same tint three times gives one use, one wildcard, and then a
  // second use with missing 1.
  if (uses >= Owned(tint) && FreeWildcards() > 0) {
    ++wildcards;
    return;
  }
  if (found == tints.end()) found = tints.insert(found, {&tint});
  ++found->uses;
  found->missing = std::max(0, found->uses - Owned(tint));
}

void LooksCost::AddStyle(int price) {
  if (FreeWildcards() > 0)
    ++wildcards;
  else
    hardCoins += price;
}

Offer LooksCost::ToOffer() const {
  Offer offer;
  if (hardCoins) offer.cost.push_back({ResourceTypes::HARD_COIN, hardCoins});
  if (wildcards) offer.cost.push_back({ResourceTypes::CUSTOMIZATION_WILDCARD, wildcards});
  if (LacksTints()) offer.refusal = {"NOT_ENOUGH_TINTS"};
  return offer;
}
