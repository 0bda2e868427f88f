/*
 * Reads from the building's sheet how many statues it may hold at a level, and finds a statue's
 * template by colour and size.
 */
#include "rules/city/buildings/Sculptor.h"

#include "engine/base/log.h"
#include "rules/city/CityConstruction.h"
#include "rules/city/levels/BuildingSheet.h"
#include "rules/city/statues/SculptorStatue.h"

DESCRIBE(Sculptor) { type.Base<Building>(); }

int Sculptor::GetMaxStatues(int row) const {
  return BuildingSheet::Of(GetOriginalPrefabName()).Whole("MAX_ORNAMENTS", row, "Sculptor max statues");
}

// Level 0 reads the first row, as level 1 does. Past the end the last row holds: with 3 rows,
// level 5 logs an error and gives row 2.
int Sculptor::GetMaxColorStatues() const {
  std::vector<int> rows = BuildingSheet::Of(GetOriginalPrefabName()).Column("MAX_COLOR_ORNAMENTS");
  if (rows.empty()) return 0;
  int row = std::max(GetLevel() - 1, 0), last = int(rows.size()) - 1;
  if (row > last) Log::Error("Level index out of range! {0}, Set for: {1}", row, last);
  return rows[size_t(std::min(row, last))];
}

// Callers must expect null, after a logged error, when no template fits.
SculptorStatue* Sculptor::GetStatue(OrbColor color, OrbSize size) {
  for (Building* original : CityConstruction::LoadTemplates())
    if (auto* statue = dynamic_cast<SculptorStatue*>(original);
        statue && statue->orbColor == color && statue->orbSize == size)
      return statue;
  Log::Error("[ERROR] No statue found for: {0} {1}", EnumName(color), EnumName(size));
  return nullptr;
}
