/*
 * Looks up the hall's capacity for a level row in its original prefab's sheet.
 */
#include "city/buildings/ClanBuilding.h"

#include "city/levels/BuildingSheet.h"

DESCRIBE(ClanBuilding) { type.Base<Building>(); }

int ClanBuilding::GetMaxCapacity(int row) const {
  return BuildingSheet::Of(GetOriginalPrefabName()).Whole("MAX_CAPACITY", row, "Clan building capacity");
}
