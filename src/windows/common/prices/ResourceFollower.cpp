#include "windows/common/prices/ResourceFollower.h"

#include "engine/base/figures.h"

DESCRIBE(ResourceFollower) { type.Base<Component>(); }

void ResourceFollower::OnEnable() {
  if (auto& manager = QevResourcesManager::Instance)
    manager->OnResourcesModified.Add(this, &ResourceFollower::OnModified);
}
void ResourceFollower::OnDisable() {
  if (auto& manager = QevResourcesManager::Instance)
    manager->OnResourcesModified.Remove(this, &ResourceFollower::OnModified);
}

std::string ResourceFollower::IconOf(ResourceTypes type) {
  const QevResourcesIcons* icon = QevResourcesManager::Instance->GetResourceIcon(type);
  return icon ? icon->sprite : "";
}
PriceLabel ResourceFollower::PriceOf(const Cost& cost) {
  return {IconOf(cost.type), Grouped(cost.quantity),
          QevResourcesManager::Instance->GetResource(cost.type) < cost.quantity};
}
