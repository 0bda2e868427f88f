/*
 * Gives the multipliers of a forge level, from rows that are read once the asset has loaded.
 */
#include "items/ForgeWeaponSO.h"

#include "engine/base/log.h"

DESCRIBE(ForgeWeaponSO::Level) {
  FIELDS(xpMultiplier, statsMultiplier, baseValue, rarityMultiplier, goldMultiplier, forgeStone, sellPriceMultiplier);
}
DESCRIBE(ForgeWeaponSO) {
  type.Base<DataAsset>();
  FIELDS(table, levels);
}

void ForgeWeaponSO::OnLoaded() {
  // A named table replaces the levels written in the asset itself; without a name those stay.
  if (!table.empty()) levels = Assets::LoadTable<Level>(table);
}

const ForgeWeaponSO* ForgeWeaponSO::Load() { return Assets::Load<ForgeWeaponSO>("ForgeWeaponsData"); }

// Levels count from 0. With ten rows, level 12 is logged and gets row 9, and level -1 gets row 0.
// Without rows the plain level leaves stats and price multiplied by 1.
const ForgeWeaponSO::Level& ForgeWeaponSO::AtLevel(int level) const {
  static const Level plain;
  int last = int(levels.size()) - 1;
  if (last < 0) return plain;
  if (level > last)
    Log::Error("[ERROR] The given level {0} is our of range, setting it to the max: {1}", level, last);
  else if (level < 0)
    Log::Error("[ERROR] The given level {0} is our of range, setting it to the min: 0", level);
  return levels[size_t(std::clamp(level, 0, last))];
}

float ForgeWeaponSO::GetStatsMultiplier(int level) const { return AtLevel(level).statsMultiplier; }
float ForgeWeaponSO::GetSellPriceMultiplier(int level) const { return AtLevel(level).sellPriceMultiplier; }
