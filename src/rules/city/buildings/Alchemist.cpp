/*
 * Reads gold ratios from the building's sheet, one column for each resource and one row for each
 * level, and rounds them for trade and display.
 */
#include "rules/city/buildings/Alchemist.h"

#include "rules/city/levels/BuildingSheet.h"

DESCRIBE(Alchemist) { type.Base<Building>(); }

namespace {
// A ratio of 0.02 gives 50; 0 stays 0 instead of being divided by.
int Inverse(float ratio) { return ratio > 0 ? int(std::lrint(1 / ratio)) : 0; }
}  // namespace

int Alchemist::GetMaxLevel() const { return BuildingSheet::Of(GetOriginalPrefabName()).Rows(); }
float Alchemist::GetConversionRatio(ResourceTypes resource, int row) const {
  const BuildingSheet& sheet = BuildingSheet::Of(GetOriginalPrefabName());
  std::string column = EnumName(resource);
  // Rows past the last use the last one; a resource without a column gives 0.
  return sheet.Has(column) ? sheet.Number(column, std::min(row, GetMaxLevel() - 1), "Alchemist ratio") : 0;
}
float Alchemist::GetConversionRatio(ResourceTypes resource) const {
  // Level 0 would ask for row -1.
  return GetLevel() < 1 ? 0 : GetConversionRatio(resource, GetLevel() - 1);
}
int Alchemist::GetGoldFromResource(ResourceTypes resource, int quantity) const {
  return int(std::lrint(GetConversionRatio(resource) * float(quantity)));
}
int Alchemist::GetReadableConversionRatio(ResourceTypes resource) const {
  return Inverse(GetConversionRatio(resource));
}
int Alchemist::GetReadableConversionRatio(ResourceTypes resource, int row) const {
  return Inverse(GetConversionRatio(resource, row));
}
