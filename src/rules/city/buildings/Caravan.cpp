/*
 * Reads each level's travel distance from the sheet named after the building's prefab.
 */
#include "rules/city/buildings/Caravan.h"

#include "rules/city/levels/BuildingSheet.h"

DESCRIBE(Caravan) { type.Base<Building>(); }

int Caravan::GetTravelDistance(int row) const {
  return BuildingSheet::Of(GetOriginalPrefabName()).Whole("TRAVEL_DISTANCE", row, "Caravan travel distance");
}
