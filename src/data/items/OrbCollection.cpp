/*
 * Describes an orb stack by colour, size and quantity.
 */
#include "data/items/OrbCollection.h"

DESCRIBE(OrbCollection) { FIELDS(orbColor, orbSize, quantity); }
