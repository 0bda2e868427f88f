/*
 * Looks up the highest weapon level for a row in the original prefab's sheet.
 */
#include "city/buildings/Forge.h"

#include "city/levels/BuildingSheet.h"

DESCRIBE(Forge) { type.Base<Building>(); }

int Forge::GetMaxWeaponLevel(int row) const {
  return BuildingSheet::Of(GetOriginalPrefabName()).Whole("MAX_WEAPON_METALEVEL", row, "Forge max weapon level");
}
