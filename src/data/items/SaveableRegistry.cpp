#include "data/items/SaveableRegistry.h"

DESCRIBE(SaveableRegistry) {
  type.Name("RewardsRegistry.SaveableRegistry");
  FIELDS(id, analitycsId, sendAnalitycs, isViewed, isPayment, isAGift, msg, chestPath, saveableRewards);
}
