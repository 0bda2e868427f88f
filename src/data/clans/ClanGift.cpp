/*
 * Registers a gift's id, request, amount and orbs as its fields.
 */
#include "data/clans/ClanGift.h"

DESCRIBE(ClanGift) { FIELDS(id, request, amount, orbs); }
