/*
 * Lists the fields that the type description of UserAnalyticsData covers.
 */
#include "data/player/UserAnalyticsData.h"

DESCRIBE(UserAnalyticsData) {
  FIELDS(fightersLevelUpDate, levelUpTime, tutorialStepDate, firstActionAfterTutorial, recentPurchase, numCombats,
         FirstPurchaseDate, LatestBoughtProductId);
}
