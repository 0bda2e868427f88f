/*
 * Pairs each entry with the chance at the same index and offers those that fit, whatever the level
 * of the draw.
 */
#include "rules/items/loot/FixedLootTable.h"

DESCRIBE(FixedLootTable) {
  type.Base<GenericLootTable>();
  FIELDS(itemList, chances);
}

std::vector<GenericLootTable::Candidate> FixedLootTable::PrepareItemList(const RandomItemOptions& options, float,
                                                                         const Filter& filter) {
  std::vector<Candidate> candidates;
  // Stops at the shorter list, so an entry without a chance, or a chance without an entry, is left
  // out.
  for (size_t i = 0; i < std::min(itemList.size(), chances.size()); ++i)
    if (Fits(itemList[i], options, filter)) candidates.push_back({&itemList[i], chances[i]});
  return candidates;
}
