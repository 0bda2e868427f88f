/*
 * Lists the fields of a wheel game that are kept between starts.
 */
#include "data/live_ops/SpinGameData.h"

DESCRIBE(SpinGameData) {
  FIELDS(carnivalId, spinRoulleteId, carnivalEnd, actualRound, actualRetrys, roundRetries, wheel, bag, isDead);
}
