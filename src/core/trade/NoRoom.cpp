/*
 * Builds the refusal for a full store and finds the first cost that could never be held.
 */
#include "core/trade/NoRoom.h"

#include "core/texts/VeltrinLocalization.h"
#include "data/resources/QevResourcesManager.h"

Refusal NoRoomFor(ResourceTypes type) {
  return {"RESOURCE_MAX_CAPACITY_ERROR", {VeltrinLocalization::Get("_" + EnumName(type))}};
}

std::optional<ResourceTypes> BeyondRoom(const std::vector<QevResourcesCollection>& costs) {
  const QevResourcesManager* resources = QevResourcesManager::Instance;
  // Stock above capacity raises the limit: with capacity 500 and 700 owned, a cost of 600 passes
  // and 800 does not.
  for (auto& cost : costs)
    if (resources && cost.quantity > std::max(resources->GetMaxCapacity(cost.type), resources->GetResource(cost.type)))
      return cost.type;
  return {};
}
