/*
 * Groups the flat rows of a balance table by ascension level, so that a lookup by level is a plain
 * index into the list.
 */
#include "rules/gladiators/stats/HeroAscensionStatsTable.h"

#include "engine/files/from_files.h"

namespace {
struct AscensionRow {
  int level = 0;
  StatType m_statType = StatType::ATTACK;
  float m_value = 0;
  DESCRIBED(AscensionRow)
};
DESCRIBE(AscensionRow) { FIELDS(level, m_statType, m_value); }

using Levels = std::vector<HeroAscensionStatsTable::HeroLevelAscension>;
Levels LoadLevels() {
  // One empty level from the start keeps the clamp in the lookup valid: without rows the last
  // index is still 0, and its list is empty.
  Levels levels(1);
  for (const AscensionRow& row : Assets::LoadTable<AscensionRow>("Balance/HeroAscension")) {
    size_t level = size_t(std::max(0, row.level));
    // Rows may come in any order, and a level that no row names stays an empty list.
    if (levels.size() <= level) levels.resize(level + 1);
    levels[level].push_back({row.m_statType, row.m_value});
  }
  return levels;
}
}  // namespace

const HeroAscensionStatsTable::HeroLevelAscension& HeroAscensionStatsTable::GetHeroStatAscensionAtLevel(int level) {
  static FromFiles<Levels> levels(LoadLevels);
  return (*levels)[size_t(std::clamp(level, 0, int(levels->size()) - 1))];
}
