/*
 * Registers the chest recipe as the asset's one described field.
 */
#include "rules/rewards/ChestRewardSO.h"

DESCRIBE(ChestRewardSO) {
  type.Base<DataAsset>();
  FIELDS(chestReward);
}
