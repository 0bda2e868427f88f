/*
 * Describes a resource's count together with its optional window start.
 */
#include "data/items/LimiterResourceData.h"

DESCRIBE(LimiterResourceData) { FIELDS(quantity, timeToInitLimier); }
