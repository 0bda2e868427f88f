/*
 * Describes forge progress on top of the generic item and reads the forge level, capping the
 * stored one.
 */
#include "data/items/EquipableItemData.h"

#include "engine/base/log.h"

DESCRIBE(EquipableItemData) {
  type.Base<GenericItemData>();
  FIELDS(level, xp, locked);
}

int EquipableItemData::GetForgeLevel(bool human) {
  if (level > MAX_FORGE_LEVEL) {
    Log::Error("[ERROR] The forge level {0} can't be major than the maximum allowed: {1}", level, MAX_FORGE_LEVEL);
    level = MAX_FORGE_LEVEL;
  }
  // A stored 4 gives 5 for a human.
  return level + human;
}
