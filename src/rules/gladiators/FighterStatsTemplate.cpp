/*
 * Describes the stats template as a data asset with one field.
 */
#include "rules/gladiators/FighterStatsTemplate.h"

DESCRIBE(FighterStatsTemplate) {
  type.Base<DataAsset>();
  FIELDS(fighterStats);
}
