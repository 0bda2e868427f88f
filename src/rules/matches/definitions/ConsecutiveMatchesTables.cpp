/*
 * Answers how many matches of a run may be played and how hard each is. A lookup goes from the
 * length of the run to a table, from the headquarters level to a row, and from the match index to
 * a value. Runs shorter than MIN_CONSECUTIVE_MATCHES, or a lack of tables, mean no limit and a
 * modifier of 1.
 */
#include "rules/matches/definitions/ConsecutiveMatchesTables.h"

#include "core/Singleton.h"
#include "engine/base/log.h"

using DifficultyForHqLevel = ConsecutiveMatchesDifficultyTable::DifficultyForHqLevel;

DESCRIBE(ConsecutiveMatchesDifficultyTable::DifficultyForHqLevel) { FIELDS(difficultyForMatches); }
DESCRIBE(ConsecutiveMatchesDifficultyTable) {
  type.Base<DataAsset>();
  FIELDS(matchesDifficultyByHqLevel);
}
DESCRIBE(ConsecutiveMatchesTables) {
  type.Base<Component>();
  FIELDS(consecutiveMatchesDifficultyTable);
}

float DifficultyForHqLevel::GetMatchDifficulty(int matchIndex) const {
  if (difficultyForMatches.empty()) return 1;
  // An index past the end repeats the last value, so a row that ends in NON_PLAYABLE_DIFFICULTY
  // also closes the matches after it.
  return difficultyForMatches[size_t(std::clamp(matchIndex, 0, int(difficultyForMatches.size()) - 1))];
}
int DifficultyForHqLevel::GetPlayableMatchesCount() const {
  // Counts up to the first closed match: 1, 1.2, -1, 1.5 gives 2. With no such mark the whole
  // length of the row counts.
  return int(std::ranges::find(difficultyForMatches, NON_PLAYABLE_DIFFICULTY) - difficultyForMatches.begin());
}

const DifficultyForHqLevel& ConsecutiveMatchesDifficultyTable::GetMatchesDifficulty(int hqLevel) const {
  static const DifficultyForHqLevel none;
  if (matchesDifficultyByHqLevel.empty()) return none;
  // Levels are used as indexes from 0, and one out of range is logged and moved to the nearest
  // row.
  int level = std::clamp(hqLevel, 0, int(matchesDifficultyByHqLevel.size()) - 1);
  if (level != hqLevel) Log::Error("[ERROR] Fixinf hqLevel: {0} because it is out of range", hqLevel);
  return matchesDifficultyByHqLevel[size_t(level)];
}

ConsecutiveMatchesTables& ConsecutiveMatchesTables::Instance() {
  static Ref<ConsecutiveMatchesTables> instance;
  return *FindOrMake(instance, "ConsecutiveMatchesTables");
}

const ConsecutiveMatchesDifficultyTable* ConsecutiveMatchesTables::GetTableForConsecutiveMatches(int matches) const {
  auto& tables = consecutiveMatchesDifficultyTable;
  if (tables.empty()) return nullptr;
  // A run of 2 takes table 0, a run of 3 table 1, and runs beyond the last table share it.
  return tables[size_t(std::clamp(matches - MIN_CONSECUTIVE_MATCHES, 0, int(tables.size()) - 1))];
}

int ConsecutiveMatchesTables::GetPlayableMatchesCount(int consecutiveMatches, int hqLevel) const {
  auto* table = GetTableForConsecutiveMatches(consecutiveMatches);
  // The length has to be tested as well as the table, because the clamp would give a run of 1 the
  // table for 2.
  if (consecutiveMatches < MIN_CONSECUTIVE_MATCHES || !table) return consecutiveMatches;
  return table->GetMatchesDifficulty(hqLevel).GetPlayableMatchesCount();
}
bool ConsecutiveMatchesTables::IsMatchPlayable(int consecutiveMatches, int hqLevel, int matchIndex) const {
  auto* table = GetTableForConsecutiveMatches(consecutiveMatches);
  return consecutiveMatches < MIN_CONSECUTIVE_MATCHES || !table ||
         table->GetMatchesDifficulty(hqLevel).IsMatchPlayable(matchIndex);
}
float ConsecutiveMatchesTables::GetMatchDifficultyModifier(int consecutiveMatches, int hqLevel, int matchIndex) const {
  // Keeps the -1 that marks a closed match from reaching the caller as a multiplier.
  if (!IsMatchPlayable(consecutiveMatches, hqLevel, matchIndex)) return 1;
  auto* table = GetTableForConsecutiveMatches(consecutiveMatches);
  if (consecutiveMatches < MIN_CONSECUTIVE_MATCHES || !table) return 1;
  return table->GetMatchesDifficulty(hqLevel).GetMatchDifficulty(matchIndex);
}
