/*
 * Describes the live event record and resets it for another run.
 */
#include "data/live_ops/LiveEventData.h"

DESCRIBE(LiveEventData) {
  FIELDS(eventId, isCompleted, generationDataForSnapshots, stageIndex, isNew, joined, playBefore, isClaimed,
         hasRewardToBeClaimed, pathTransformId, cityTransformId, playerHqLevelWhenJoined, livesLeft, currentElo,
         eventReward, extraData);
  type.NoneWhenEmpty({"eventId", "pathTransformId", "cityTransformId"});
}

// Clears progress, claims and the pending reward. The event id, map place, Elo, extra data and the
// fixed headquarters level stay as they were.
void LiveEventData::RestartEvent(int totalLives) {
  joined = isClaimed = hasRewardToBeClaimed = isCompleted = false;
  livesLeft = totalLives;
  eventReward = nullptr;
  stageIndex = -1;
  generationDataForSnapshots.reset();
}
