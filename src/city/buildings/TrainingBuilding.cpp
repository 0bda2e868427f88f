/*
 * Describes both training places and looks up the highest gladiator level for a row in the
 * original prefab's sheet.
 */
#include "city/buildings/TrainingBuilding.h"

#include "city/levels/BuildingSheet.h"

DESCRIBE(TrainingBuilding) {
  type.Base<Building>();
  FIELDS(type);
}
DESCRIBE(HeroResidence) { type.Base<TrainingBuilding>(); }

int TrainingBuilding::GetMaxGladiatorLevel(int row) const {
  return BuildingSheet::Of(GetOriginalPrefabName()).Whole("MAX_GLADIATOR_LVL", row, "Training building max level");
}
