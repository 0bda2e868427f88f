#include "rules/matches/definitions/SinglePlayerEventMatch.h"

DESCRIBE(SinglePlayerEventMatch) {
  type.Base<BaseMatch>();
  FIELDS(stageIndex, extraFixedRewardsLootMetaLevel, powerModifier);
}
