/*
 * Describes a tint's key, remaining uses and type.
 */
#include "data/items/TintInventoryItem.h"

DESCRIBE(TintInventoryItem) {
  type.Name("TintReward.InventoryItem");
  FIELDS(key, uses, tintType);
}
