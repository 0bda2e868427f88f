/*
 * Finds the kind behind a reward: one made in memory and held by madeType goes first, else the
 * path of rewardType is loaded, and an empty path gives none.
 */
#include "rules/rewards/RewardSO.h"

#include "core/texts/VeltrinLocalization.h"

DESCRIBE(RewardSO) {
  type.Base<DataAsset>();
  FIELDS(sprite, key, storeAsPendingIfErrorExist);
}

std::string RewardSO::GetLocalizedName() const { return VeltrinLocalization::Get(key); }

RewardSO* RewardSO::Load(const std::string& path) {
  return path.empty() ? nullptr : Assets::Load<RewardSO>(RewardCollection::PathOfKind(path));
}

RewardSO* RewardSO::Of(const RewardCollection& reward) {
  return reward.madeType ? reward.madeType.get() : Load(reward.rewardType.Path());
}
