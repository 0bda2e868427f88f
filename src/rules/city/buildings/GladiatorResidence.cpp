/*
 * Reads from the building's sheet how many gladiators the school may hold at a given level row.
 */
#include "rules/city/buildings/GladiatorResidence.h"

#include "rules/city/levels/BuildingSheet.h"

DESCRIBE(GladiatorResidence) { type.Base<Building>(); }

int GladiatorResidence::GetMaxGladiatorsAllowed(int row) const {
  return BuildingSheet::Of(GetOriginalPrefabName())
      .Whole("MAX_GLADIATORS", row, "GladiatorResidence max gladiators allowed");
}
