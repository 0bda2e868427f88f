/*
 * Registers the fields of OngoingMatch, the shared snapshot included, with the type description.
 */
#include "data/pvp_events/OngoingMatch.h"

DESCRIBE(OngoingMatch) { FIELDS(matchSnapshot, id, matchSnapshotUploadId, attackerId, defenderId, finished); }
