#pragma once
#include "rules/items/loot/GenericLootTable.h"

struct VariableLootItem : GenericLootInfo {
  std::vector<float> chances;  // by level
  bool zeroBased = true;       // the first is for level 0, else for level 1
  float GetChance(float lootMetaLevel) const;
  DESCRIBED(VariableLootItem)
};

// Such an entry in a file of its own.
class VariableLootObject : public DataAsset {
 public:
  VariableLootItem item;
  DESCRIBED_CLASS(VariableLootObject)
};

// Entries with a chance for every level.
class VariableLootTable : public GenericLootTable {
 public:
  std::vector<VariableLootItem> itemList;
  DESCRIBED_CLASS(VariableLootTable)

 protected:
  std::vector<Candidate> PrepareItemList(const RandomItemOptions& options, float lootMetaLevel,
                                         const Filter& filter) override;
};
