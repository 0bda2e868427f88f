/*
 * Registers the settings that the resources manager loads for each resource.
 */
#include "data/resources/QevResourceOptions.h"

DESCRIBE(QevResourceOptions) {
  FIELDS(type, initialCapacity, hardCoinConversion, sound, isConvertible, rewardPath, storeKey);
}
