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
  if (!table.empty()) levels = Assets::LoadTable<Level>(table);
}

const ForgeWeaponSO* ForgeWeaponSO::Load() { return Assets::Load<ForgeWeaponSO>("ForgeWeaponsData"); }

float ForgeWeaponSO::GetStatsMultiplier(int level) const {
  int last = int(levels.size()) - 1;
  if (last < 0) return 1;
  if (level > last)
    Log::Error("[ERROR] The given level {0} is our of range, setting it to the max: {1}", level, last);
  else if (level < 0)
    Log::Error("[ERROR] The given level {0} is our of range, setting it to the min: 0", level);
  return levels[std::clamp(level, 0, last)].statsMultiplier;
}
