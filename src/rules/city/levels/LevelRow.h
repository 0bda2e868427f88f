#pragma once
#include "engine/base/log.h"

// A level's row of a table; beyond the table its last one, which is logged.
template <class Row>
const Row& LevelRow(const std::vector<Row>& rows, int level, const std::string& what) {
  static const Row NONE;
  if (rows.empty()) return NONE;
  int last = int(rows.size()) - 1;
  if (level < 0 || level > last) Log::Warning("{0} requested with value {1} out of range [0 - {2}]", what, level, last);
  return rows[size_t(std::clamp(level, 0, last))];
}
