/*
 * Registers the saved fields of the event progress, the inherited ones of EventProgress listed
 * here beside currentScore.
 */
#include "data/live_ops/SinglePlayerEventData.h"

DESCRIBE(SinglePlayerEventData) {
  FIELDS(eventId, currentScore, isCompleted, generationDataForSnapshots, stageIndex, joined, isNew, isClaimed,
         hasRewardToBeClaimed, pathTransformId, cityTransformId, playerHqLevelWhenJoined, extraData);
}
