/*
 * Describes the dyer's as a Building, with no fields of its own.
 */
#include "rules/city/buildings/CustomizationBuilding.h"

DESCRIBE(CustomizationBuilding) { type.Base<Building>(); }
