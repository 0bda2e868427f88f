/*
 * Looks up storage capacity in the building's sheet, where each resource has its own column, so
 * the enum name must match the column's ending.
 */
#include "rules/city/buildings/Warehouse.h"

#include "rules/city/levels/BuildingSheet.h"

DESCRIBE(Warehouse) { type.Base<Building>(); }

int Warehouse::GetCapacity(ResourceTypes resource, int row) const {
  const BuildingSheet& sheet = BuildingSheet::Of(GetOriginalPrefabName());
  return sheet.Whole("CAPACITY_" + EnumName(resource), row, "Warehouse capacity");
}
// Below level 1 there is no row to read, as level - 1 would be negative.
int Warehouse::GetCapacity(ResourceTypes resource) const {
  return GetLevel() < 1 ? 0 : GetCapacity(resource, GetLevel() - 1);
}
Building::Costs Warehouse::GetCapacities(int row) const {
  Costs all;
  for (ResourceTypes type : {ResourceTypes::WOOD, ResourceTypes::STONE, ResourceTypes::IRON, ResourceTypes::GOLD})
    all.push_back({type, GetCapacity(type, row)});
  return all;
}
