/*
 * Answers whether loot tied to Corvessa is allowed by asking the current roster; without a loaded
 * game the answer is no.
 */
#include "rules/items/loot/AbstractPermissionLoot.h"

#include "data/player/CurrentGame.h"
#include "data/player/RosterRecords.h"

DESCRIBE(AbstractPermissionLoot) { type.Base<DataAsset>(); }
DESCRIBE(CorvessaPermission) { type.Base<AbstractPermissionLoot>(); }

bool CorvessaPermission::HasPermission() const {
  return CurrentGame::gameData && CurrentGame::Roster().IsCorvessaAvailable();
}
