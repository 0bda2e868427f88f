#pragma once
#include "rules/items/loot/GenericLootTable.h"

// Entries whose chances stand beside them in a list. What it gave before makes no difference.
class FixedLootTable : public GenericLootTable {
 public:
  std::vector<GenericLootInfo> itemList;
  std::vector<float> chances;
  DESCRIBED_CLASS(FixedLootTable)

 protected:
  std::vector<Candidate> PrepareItemList(const RandomItemOptions& options, float lootMetaLevel,
                                         const Filter& filter) override;
  void ReduceChance(const GenericLootInfo&) const override {}
};
