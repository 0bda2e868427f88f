#include "data/items/RewardCollection.h"

DESCRIBE(RewardCollection) {
  type.Transient("rewardType", &RewardCollection::rewardType);
  FIELDS(quantity, rarity, alreadyClaimed);
}

DESCRIBE(FixedRewardArray) { FIELDS(array); }
