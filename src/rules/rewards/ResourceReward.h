#pragma once
#include "data/enums/ResourceTypes.h"
#include "rules/rewards/RewardSO.h"

// So much of a resource, up to what the storages hold.
class ResourceReward : public RewardSO {
 public:
  ResourceTypes resourceType = ResourceTypes::GOLD;
  static ResourceReward* KindOf(ResourceTypes type);  // none for what is never a reward

  int ApplyReward(const RewardCollection& reward, bool isPayment, Object* source) override;
  std::string CanApplyReward(const RewardCollection& reward, bool force) const override;
  std::string GetStore() const override;
  std::string GetSprite() const override;
  std::string GetAudioClip() const override;
  std::string GetLocalizedName() const override;
  std::string GetResourcesPath() const override { return name; }
  DESCRIBED_CLASS(ResourceReward)
};
