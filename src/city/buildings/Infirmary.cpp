/*
 * Looks up, by level row in the original prefab's sheet, how many gladiators heal at once and the
 * factor for their healing time.
 */
#include "city/buildings/Infirmary.h"

#include "city/levels/BuildingSheet.h"

DESCRIBE(Infirmary) { type.Base<Building>(); }

int Infirmary::GetMaxGladiatorsHealing(int row) const {
  return BuildingSheet::Of(GetOriginalPrefabName()).Whole("MAX_HEALING_FIGHTERS", row, "Infirmary max gladiators healing");
}
float Infirmary::GetTimeFactor(int row) const {
  return BuildingSheet::Of(GetOriginalPrefabName()).Number("HEALING_TIME_MULTIPLIER", row, "Infirmary time factor");
}
