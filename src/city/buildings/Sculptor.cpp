/*
 * Looks up the greatest number of statues for a row in the prefab's sheet.
 */
#include "city/buildings/Sculptor.h"

#include "city/levels/BuildingSheet.h"

DESCRIBE(Sculptor) { type.Base<Building>(); }

int Sculptor::GetMaxStatues(int row) const {
  return BuildingSheet::Of(GetOriginalPrefabName()).Whole("MAX_ORNAMENTS", row, "Sculptor max statues");
}
