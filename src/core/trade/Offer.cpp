/*
 * Checks whether a trade can be had and carries it out. Take relies on Pay, which asks WhyNot and
 * IsAffordable before anything is touched; after that the change runs, the gain is added and a
 * save is asked for. Resources go through a manager that may be absent, orbs through the static
 * OrbManager.
 */
#include "core/trade/Offer.h"

#include "core/sound/SoundManager.h"
#include "core/trade/NoRoom.h"
#include "core/trade/OrbManager.h"
#include "data/resources/QevResourcesManager.h"
#include "data/storage/SaveSoon.h"

// The rules' own refusal goes before missing orbs, and those before missing room. Missing
// resources are not reported here but by IsAffordable.
Refusal Offer::WhyNot() const {
  if (refusal) return refusal;
  if (!OrbManager::HasEnoughOrbs(orbs)) return {"NOT_ENOUGH_ORBS", {}};
  QevResourcesManager* resources = QevResourcesManager::Instance;
  // Room is measured before the price is taken, so space that the payment would free doesn't
  // count. The first type without room names the refusal.
  for (auto [type, quantity] : gain)
    if (resources && resources->GetCapacityDiff(type, quantity) < 0) return NoRoomFor(type);
  return {};
}

bool Offer::IsAffordable() const {
  // A free offer is affordable even without a manager, though Pay still turns it down then.
  return cost.empty() || (QevResourcesManager::Instance && QevResourcesManager::Instance->HasEnoughResources(cost));
}
Offer::Amounts Offer::GetDifferences() const {
  return QevResourcesManager::Instance ? QevResourcesManager::Instance->GetResourcesDiff(cost) : Amounts();
}

bool Offer::Take(const std::string& name, const std::function<void()>& change) const {
  if (!Pay()) return false;
  if (!cost.empty())
    SoundManager::PlayUI("pay");
  else if (!gain.empty())
    SoundManager::PlayUI("coins");  // something is sold
  change();
  // The manager needs no check here: Pay has returned false without one.
  for (auto [type, quantity] : gain)
    QevResourcesManager::Instance->TryAdd(type, quantity, place.Get(), true, true, true);
  // Comes last, so that price, change and gain are all in the game when the save is asked for.
  SaveSoon(name);
  return true;
}

bool Offer::Pay() const {
  QevResourcesManager* resources = QevResourcesManager::Instance;
  // Orbs and resources are both checked before either is taken; otherwise the resources could be
  // gone when the orbs turn out too few.
  if (!resources || !CanBeTaken()) return false;
  resources->TrySubstract(cost, place.Get());
  return OrbManager::Substract(orbs, place.Get());
}

void Offer::PayOut() const {
  if (QevResourcesManager* resources = QevResourcesManager::Instance)
    for (auto [type, quantity] : cost)
      if (quantity > 0) resources->TryAdd(type, quantity, place.Get(), true, false);
  for (const OrbCollection& orb : orbs) OrbManager::Add(orb, place.Get());
}
