/*
 * Copies the entry's reward into a new line, whatever the level and rarity, so the table's own
 * entry stays untouched.
 */
#include "rules/rewards/RewardCollectionMonobehavior.h"

DESCRIBE(RewardCollectionMonobehavior) {
  type.Base<AbstractLootItem>();
  FIELDS(reward);
}

RewardCollectionMonobehavior::Drawn RewardCollectionMonobehavior::InitRandomReward(int, Rarity) const {
  auto drawn = std::make_shared<RewardCollectionMonobehavior>();
  drawn->reward = reward;
  return drawn;
}
