/*
 * Picks one tint at random and returns a new reward for it, filled from its own line, so that the
 * asset itself stays unchanged.
 */
#include "rules/rewards/TintRewardCollectionMonobehavior.h"

#include "engine/base/log.h"
#include "engine/base/random.h"

DESCRIBE(TintRewardCollectionMonobehavior) {
  type.Base<RewardCollectionMonobehavior>();
  FIELDS(m_tints);
}

RewardCollectionMonobehavior::Drawn TintRewardCollectionMonobehavior::GetRandomRewardCollectionMonobehaviour() const {
  // Picks that lead to no tint are repeated; the limit ends the loop when the list holds nothing
  // else.
  constexpr int TRIES = 11;
  for (int i = 0; i < TRIES && !m_tints.empty(); ++i) {
    const AssetRef<TintReward>& tint = Random::General().Pick(m_tints);
    if (!tint) continue;
    auto drawn = std::make_shared<RewardCollectionMonobehavior>();
    drawn->name = "Reward " + tint->name;
    drawn->reward = reward;
    drawn->reward.rewardType = AssetRef<RewardSO>(tint.Path());
    return drawn;
  }
  if (!m_tints.empty()) Log::Error("SEVERE ERROR: Null tint reward {0}", name);
  return nullptr;
}
