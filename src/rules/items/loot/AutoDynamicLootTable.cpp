/*
 * Turns a list of items from a subclass into weighted candidates, by the distance between item
 * level and draw level, and leaves the pick to GenericLootTable.
 */
#include "rules/items/loot/AutoDynamicLootTable.h"

DESCRIBE(AutoDynamicLootTable) {
  type.Base<GenericLootTable>();
  FIELDS(generalCurve, lowerCurveClamp, upperCurveClamp, allowNullItems, nothingWeight);
}

const GenericLootInfo* AutoDynamicLootTable::RandomItem(RandomItemOptions& options, float lootMetaLevel,
                                                        const Filter& filter, bool reduceChance) {
  const GenericLootInfo* picked = GenericLootTable::RandomItem(options, lootMetaLevel, filter, reduceChance);
  // Each round goes one level down. The last one starts at -1 and draws at -2, so the loop ends
  // even if nothing ever fits.
  while (!picked && !allowNullItems && lootMetaLevel >= -1)
    picked = GenericLootTable::RandomItem(options, --lootMetaLevel, filter, reduceChance);
  return picked;
}

std::vector<GenericLootTable::Candidate> AutoDynamicLootTable::PrepareItemList(const RandomItemOptions& options,
                                                                               float lootMetaLevel,
                                                                               const Filter& filter) {
  std::vector<Candidate> candidates;
  for (const GenericItemPrefab* item : LoadList()) {
    if (!Fits(item->loot, options, filter)) continue;
    float distance = float(item->GetLootMetalevel()) - lootMetaLevel;
    // For a draw at level 6 with clamps 5 and 3, an item of level 8 is read at 2 / 3 and one of
    // level 4 at -2 / 5 = -0.4.
    float weight = generalCurve.At(distance / (distance > 0 ? upperCurveClamp : lowerCurveClamp));
    if (weight > 0) candidates.push_back({&item->loot, weight * item->loot.baseLootWeight});
  }
  // This entry skips Fits, so no filter removes it. When picked it is a result, not null, and ends
  // the repeats in RandomItem.
  if (nothingWeight > 0) candidates.push_back({&nothing_, nothingWeight});
  return candidates;
}
