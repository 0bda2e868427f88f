/*
 * Describes a consumable through its base, as it adds no fields.
 */
#include "data/items/ConsumableItemData.h"

DESCRIBE(ConsumableItemData) { type.Base<GenericItemData>(); }
