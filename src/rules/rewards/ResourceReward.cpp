/*
 * Adds an amount of one resource through the QevResourcesManager, and takes icon, sound and free
 * capacity from it as well. The manager may be absent: then nothing is added, CanApplyReward
 * refuses and the sprite falls back to the asset's own. How much was really added goes back to the
 * caller, so that a partly given reward can be finished later.
 */
#include "rules/rewards/ResourceReward.h"

#include "core/texts/VeltrinLocalization.h"
#include "core/trade/NoRoom.h"
#include "data/resources/QevResourcesManager.h"

DESCRIBE(ResourceReward) {
  type.Base<RewardSO>();
  FIELDS(resourceType);
}

// The first asset of that type below Rewards wins.
ResourceReward* ResourceReward::KindOf(ResourceTypes type) {
  for (ResourceReward* kind : Assets::LoadAll<ResourceReward>("Rewards"))
    if (kind->resourceType == type) return kind;
  return nullptr;
}

int ResourceReward::ApplyReward(const RewardCollection& reward, bool isPayment, Object* source) {
  QevResourcesManager* resources = QevResourcesManager::Instance;
  // A negative answer from TryAdd counts as nothing given.
  return resources ? std::max(0, resources->TryAdd(resourceType, reward.quantity, source, isPayment, true, true)) : 0;
}

std::string ResourceReward::CanApplyReward(const RewardCollection& reward, bool force) const {
  QevResourcesManager* resources = QevResourcesManager::Instance;
  // A difference of zero still fits; with force it is enough that a single unit does.
  if (resources && resources->GetCapacityDiff(resourceType, force ? 1 : reward.quantity) >= 0) return "";
  return NoRoomFor(resourceType).Text();
}

std::string ResourceReward::GetStore() const {
  static const std::map<ResourceTypes, const char*> stores = {{ResourceTypes::GOLD, "GoldWarehouse"},
                                                              {ResourceTypes::WOOD, "WoodWarehouse"},
                                                              {ResourceTypes::STONE, "StoneWarehouse"},
                                                              {ResourceTypes::IRON, "IronWarehouse"}};
  // Resources other than these four have no store and give an empty name.
  auto store = stores.find(resourceType);
  return store == stores.end() ? "" : store->second;
}

std::string ResourceReward::GetSprite() const {
  QevResourcesManager* resources = QevResourcesManager::Instance;
  const QevResourcesIcons* icons = resources ? resources->GetResourceIcon(resourceType) : nullptr;
  return icons ? icons->sprite : sprite;
}

std::string ResourceReward::GetAudioClip() const {
  QevResourcesManager* resources = QevResourcesManager::Instance;
  const QevResourceOptions* option = resources ? resources->GetResourceOption(resourceType) : nullptr;
  return option && !option->sound.empty() ? "sounds/" + option->sound : "";
}

// GOLD, for one, is looked up as _GOLD.
std::string ResourceReward::GetLocalizedName() const { return VeltrinLocalization::Get("_" + EnumName(resourceType)); }
