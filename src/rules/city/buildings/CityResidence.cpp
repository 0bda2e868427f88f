/*
 * Reads each level's saving in build time from the sheet named after the prefab.
 */
#include "rules/city/buildings/CityResidence.h"

#include "rules/city/levels/BuildingSheet.h"

DESCRIBE(CityResidence) { type.Base<Building>(); }

float CityResidence::GetBuildTimeMod(int row) const {
  return BuildingSheet::Of(GetOriginalPrefabName())
      .Number("MOD_BUILD_TIME_GLOBAL", row, "CityResidence build time mod");
}
