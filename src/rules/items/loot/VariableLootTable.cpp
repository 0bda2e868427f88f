/*
 * Offers entries whose chance is looked up by the level of the draw, so the same table can favour
 * different entries as levels rise.
 */
#include "rules/items/loot/VariableLootTable.h"

#include "engine/base/log.h"

DESCRIBE(VariableLootItem) {
  type.Base<GenericLootInfo>();
  FIELDS(chances, zeroBased);
}
DESCRIBE(VariableLootObject) {
  type.Base<DataAsset>();
  FIELDS(item);
}
DESCRIBE(VariableLootTable) {
  type.Base<GenericLootTable>();
  FIELDS(itemList);
}

float VariableLootItem::GetChance(float lootMetaLevel) const {
  if (chances.empty()) return 0;
  // Fractions are cut off: level 2.7 reads index 2 when zeroBased, else index 1. Levels outside
  // the list use its nearest end.
  int wanted = int(zeroBased ? lootMetaLevel : lootMetaLevel - 1);
  int index = std::clamp(wanted, 0, int(chances.size()) - 1);
  if (index != wanted) Log::Warning("Variable out of range clamped to: {0}", index);
  return chances[size_t(index)];
}

std::vector<GenericLootTable::Candidate> VariableLootTable::PrepareItemList(const RandomItemOptions& options,
                                                                            float lootMetaLevel, const Filter& filter) {
  // -1 is what the short RandomItem passes for a draw without a level. The draw still goes on,
  // with each entry's first chance.
  if (lootMetaLevel == -1) Log::Error("Parameter is -1");
  std::vector<Candidate> candidates;
  for (const VariableLootItem& item : itemList)
    if (Fits(item, options, filter)) candidates.push_back({&item, item.GetChance(lootMetaLevel)});
  return candidates;
}
