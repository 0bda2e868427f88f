/*
 * Picks one kind from the group with the general random generator and loads it by its path.
 */
#include "rules/rewards/RewardGroupSO.h"

#include "engine/base/random.h"

DESCRIBE(RewardGroupSO) {
  type.Base<DataAsset>();
  FIELDS(rewards);
}
DESCRIBE(RewardGroupCollection) { FIELDS(types, quantity); }

RewardSO* RewardGroupSO::GetRandom() const {
  return rewards.empty() ? nullptr : RewardSO::Load(Random::General().Pick(rewards).Path());
}
