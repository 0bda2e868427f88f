/*
 * Works out how long a gladiator needs to heal from his level's row and the health he lacks.
 */
#include "gladiators/levels/HealingTable.h"

#include "engine/files/from_files.h"

namespace {
struct HealingRow {
  float healingTime = 0, heroHealingTime = 0;
  DESCRIBED(HealingRow)
};
DESCRIBE(HealingRow) { FIELDS(healingTime, heroHealingTime); }

std::vector<HealingRow> LoadRows() { return Assets::LoadTable<HealingRow>("Balance/Healing"); }
}  // namespace

float HealingTable::GetHealingTime(const FighterData& fighter) {
  static FromFiles<std::vector<HealingRow>> rows(LoadRows);
  // Without rows the clamp below would have an upper bound of -1.
  if (rows->empty()) return 0;
  const HealingRow& row = (*rows)[size_t(std::clamp(fighter.lvlData.metaLvl, 0, int(rows->size()) - 1))];
  // Health that isn't a number counts as 0.2, so a row of 100 seconds gives 80.
  float health = std::isnan(fighter.normalizedHealth) ? 0.2f : fighter.normalizedHealth;
  return (1 - health) * (fighter.type == FighterTypes::HERO ? row.heroHealingTime : row.healingTime);
}
