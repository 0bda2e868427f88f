/*
 * Registers the fields of a request, its message body and a donation; only the request has a none
 * rule for empty donations.
 */
#include "data/clans/OrbRequest.h"

DESCRIBE(OrbRequest) {
  FIELDS(playerId, playerName, messageId, customMessage, orbColor, totalDonated, totalRequested, time, donations);
  type.NoneWhenEmpty({"donations"});
}

DESCRIBE(OrbsBodyMessage) { FIELDS(Message, TotalRequested, TotalDonated, CooldownMin, Donations); }

DESCRIBE(OrbDonation) { FIELDS(orbColor, amount, timestamp, id); }
