#include "core/trade/NoRoom.h"

#include "core/texts/VeltrinLocalization.h"
#include "core/trade/StillBuilt.h"
#include "data/resources/QevResourcesManager.h"

namespace {
std::string StoreKeyOf(ResourceTypes type) {
  const QevResourcesManager* resources = QevResourcesManager::Instance;
  const QevResourceOptions* option = resources ? resources->GetResourceOption(type) : nullptr;
  return option ? option->storeKey : "";
}
}  // namespace

std::string StoreOf(ResourceTypes type) {
  const std::string nameKey = StoreKeyOf(type);
  auto work = BuildersWork::On(nameKey);
  return work ? work->building : VeltrinLocalization::Get(nameKey);
}

Refusal NoRoomFor(ResourceTypes type) {
  const std::string name = VeltrinLocalization::Get("_" + EnumName(type));
  if (canStoresGrow && !canStoresGrow(StoreKeyOf(type))) return {"RESOURCE_FULL_FOR_GOOD", {name}};
  return {"RESOURCE_MAX_CAPACITY_ERROR", {name, StoreOf(type)}};
}

std::optional<ResourceTypes> BeyondRoom(const std::vector<QevResourcesCollection>& costs) {
  const QevResourcesManager* resources = QevResourcesManager::Instance;
  for (auto& cost : costs)
    if (resources && cost.quantity > std::max(resources->GetMaxCapacity(cost.type), resources->GetResource(cost.type)))
      return cost.type;
  return {};
}
