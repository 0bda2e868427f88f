/*
 * Describes the loot entry by its reward; reductionRegistry is left out.
 */
#include "rewards/RewardCollectionMonobehavior.h"

DESCRIBE(RewardCollectionMonobehavior) {
  type.Base<AbstractLootItem>();
  FIELDS(reward);
}
