/*
 * Registers the settings of an event board entry with the engine's type description, from its
 * dates and table ids to its multipliers and matchmaking names.
 */
#include "data/pvp_events/MultiplayerEventBoardEntry.h"

DESCRIBE(MultiplayerEventBoardEntry) {
  FIELDS(id, previewDate, startDate, endDate, eventType, password, gpsCoordinates, gpsRadius, titleKey, descriptionKey,
         startTableId, fixedRewardsTableId, eventNameForMatchmaking, eventNameForScores, eventNameForLocalScores,
         healthLostMultiplier, fameMultiplier, expMultiplier, posterUrl, combatsLimit, shieldMultiplier,
         secondsToAttackSamePlayer, ignoreOnlinePlayersForMatchmaking);
}
