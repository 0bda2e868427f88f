/*
 * Describes stored reward bundles: the common fields from the base, then the reward lines.
 */
#include "data/items/SaveableRegistry.h"

DESCRIBE(RewardsBundle) { FIELDS(id, analitycsId, sendAnalitycs, isViewed, isPayment, isAGift, msg, chestPath); }

DESCRIBE(SaveableRegistry) {
  type.Name("RewardsRegistry.SaveableRegistry");
  type.Base<RewardsBundle>();
  FIELDS(saveableRewards);
}
