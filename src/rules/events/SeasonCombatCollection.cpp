/*
 * Describes a pool of weighted fights as an asset.
 */
#include "rules/events/SeasonCombatCollection.h"

DESCRIBE(SeasonCombatCollection::CombatAndWeight) { FIELDS(combatMode, weight); }
DESCRIBE(SeasonCombatCollection) {
  type.Base<DataAsset>();
  FIELDS(availableCombats);
}
