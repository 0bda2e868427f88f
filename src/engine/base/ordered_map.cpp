/*
 * Sorts positions stably, by a comparison that looks up the entries they stand for.
 */
#include "engine/base/ordered_map.h"

void SortPositions(std::vector<uint32_t>& positions, const void* entries, bool (*isLess)(const void*, size_t, size_t)) {
  std::stable_sort(positions.begin(), positions.end(), [&](uint32_t a, uint32_t b) { return isLess(entries, a, b); });
}
