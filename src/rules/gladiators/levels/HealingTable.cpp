/*
 * Works out the time and price of healing from a balance row chosen by level and by whether the
 * fighter is a hero. Of picks the full values, and GetTaskTime and GetTaskCost scale them by the
 * health that is missing.
 */
#include "rules/gladiators/levels/HealingTable.h"

#include "engine/base/numbers.h"
#include "engine/files/from_files.h"

namespace {
struct HealingRow {
  QevResourcesCollection cost, heroCost;
  float healingTime = 0, heroHealingTime = 0;
  DESCRIBED(HealingRow)
};
DESCRIBE(HealingRow) { FIELDS(cost, heroCost, healingTime, heroHealingTime); }

std::vector<HealingRow> LoadRows() { return Assets::LoadTable<HealingRow>("Balance/Healing"); }
constexpr int LOWEST_COST = 5;
}  // namespace

float HealingTaskPropertyLevels::HealthOf(const FighterData& fighter) {
  // Health that is not a number would spoil time and cost alike, so it is taken as 0.2.
  return std::isnan(fighter.normalizedHealth) ? 0.2f : fighter.normalizedHealth;
}
float HealingTaskPropertyLevels::GetTaskTime(float normalizedHealth, float buildingTimeFactor) const {
  return (1 - normalizedHealth) * healingTime * buildingTimeFactor;
}
// The reduction is a factor, so 0.8 takes a fifth off. A full cost of 40 at health 0.95 comes to 2
// and is raised to 5; even full health costs 5.
QevResourcesCollection HealingTaskPropertyLevels::GetTaskCost(float normalizedHealth, float reduction) const {
  return {cost.type,
          std::max(LOWEST_COST, RoundToEven(double((1 - normalizedHealth) * float(cost.quantity) * reduction)))};
}

HealingTaskPropertyLevels HealingTable::Of(const FighterData& fighter) {
  static FromFiles<std::vector<HealingRow>> rows(LoadRows);
  if (rows->empty()) return {};
  // Levels beyond the table use its last row.
  const HealingRow& row = (*rows)[size_t(std::clamp(fighter.lvlData.metaLvl, 0, int(rows->size()) - 1))];
  bool isHero = fighter.type == FighterTypes::HERO;
  return {isHero ? row.heroCost : row.cost, isHero ? row.heroHealingTime : row.healingTime};
}
