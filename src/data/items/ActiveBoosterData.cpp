/*
 * Registers a running booster's asset path, kind and end date.
 */
#include "data/items/ActiveBoosterData.h"

DESCRIBE(ActiveBoosterData) { FIELDS(id, type, endDate); }
