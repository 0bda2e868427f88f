/*
 * Looks levels up in rows sorted by the total at which they begin. The index of a row is its
 * level; levelKey plays no part in the lookup. OnLoaded replaces the single default row, and the
 * other methods rely on there being at least one.
 */
#include "core/experience/TableExperienceModule.h"

#include "engine/base/log.h"

DESCRIBE(TableExperienceModule::ExperienceRowKey) { FIELDS(levelKey, experienceKey); }
DESCRIBE(TableExperienceModule) {
  type.Base<ExperienceModuleGeneric>();
  FIELDS(table, maxExpLevelsUp);
}

namespace {
bool Before(const TableExperienceModule::ExperienceRowKey& a, const TableExperienceModule::ExperienceRowKey& b) {
  return a.experienceKey < b.experienceKey;
}
}  // namespace

void TableExperienceModule::OnLoaded() {
  auto rows = Assets::LoadTable<ExperienceRowKey>(table);
  if (!std::is_sorted(rows.begin(), rows.end(), Before)) Log::Error("{0}: experience must grow with the level", table);
  // The binary search in GetLevel needs this order, so a wrong table is reported and still made
  // usable.
  std::sort(rows.begin(), rows.end(), Before);
  if (!rows.empty()) rows_ = std::move(rows);
}

float TableExperienceModule::GetLevelTotalExp(int level) const {
  // Levels past the end get the last row's total, which lets GetLevelProgress ask for level + 1 at
  // the top.
  return level < 0 ? 0 : rows_[std::min(size_t(level), rows_.size() - 1)].experienceKey;
}

int TableExperienceModule::GetLevel(float totalExp, bool minLevelReturnsOne) const {
  // Finds the first row above the total; the one before it is the level. With rows 0, 100 and 250,
  // a total of 100 stops at row 2 and gives level 1.
  auto next = std::upper_bound(rows_.begin(), rows_.end(), ExperienceRowKey{0, totalExp}, Before);
  return std::max(minLevelReturnsOne ? 1 : 0, int(next - rows_.begin()) - 1);
}

float TableExperienceModule::GetLevelProgress(float experience) const {
  int level = GetLevel(experience, false);
  float start = GetLevelTotalExp(level), end = GetLevelTotalExp(level + 1);
  if (end == 0) return 0;
  // Equal totals mean the last row, or two rows alike: the bar is full and nothing is divided by
  // zero.
  if (end == start || (experience == start && maxExpLevelsUp)) return 1;
  return std::clamp((experience - start) / (end - start), 0.0f, 1.0f);
}
