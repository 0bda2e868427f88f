#include "core/trade/Offer.h"

#include "core/sound/SoundManager.h"
#include "core/texts/VeltrinLocalization.h"
#include "data/resources/QevResourcesManager.h"
#include "data/storage/SaveGameManager.h"

Refusal Offer::WhyNot() const {
  if (refusal) return refusal;
  QevResourcesManager* resources = QevResourcesManager::Instance;
  for (auto [type, quantity] : gain)
    if (resources && resources->GetCapacityDiff(type, quantity) < 0)
      return {"RESOURCE_MAX_CAPACITY_ERROR", {VeltrinLocalization::Get("_" + EnumName(type))}};
  return {};
}

bool Offer::IsAffordable() const {
  return cost.empty() || (QevResourcesManager::Instance && QevResourcesManager::Instance->HasEnoughResources(cost));
}
Offer::Amounts Offer::GetDifferences() const {
  return QevResourcesManager::Instance ? QevResourcesManager::Instance->GetResourcesDiff(cost) : Amounts();
}

bool Offer::Take(const std::string& name, const std::function<void()>& change) const {
  QevResourcesManager* resources = QevResourcesManager::Instance;
  if (!resources || WhyNot()) return false;
  SaveGameManager::WholeStep step;
  Object* where = place.Get();
  if (!cost.empty() && !QevResourcesCollection::AllPositives(resources->TrySubstract(cost, where))) return false;
  if (SoundManager* sounds = SoundManager::Instance(); sounds && !cost.empty())
    sounds->Play2DSound(AssetRef<SoundClip>("sounds/pay"), SoundMangerAudiomixers::UI);
  change();
  for (auto [type, quantity] : gain) resources->TryAdd(type, quantity, place.Get(), true, true, true);
  step.Save(name);
  return true;
}
