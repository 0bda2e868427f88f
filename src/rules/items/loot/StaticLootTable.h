#pragma once
#include "rules/items/loot/GenericLootTable.h"

struct StaticLootItem : GenericLootInfo {
  float baseChance = 1;
  DESCRIBED(StaticLootItem)
};

namespace type_detail {
// "SPEAR" or "SPEAR 0.5": its ID, and its chance beside the others.
template <>
struct TextForm<StaticLootItem> {
  static bool From(StaticLootItem& item, std::string_view text);
};
}  // namespace type_detail

// Entries with fixed chances.
class StaticLootTable : public GenericLootTable {
 public:
  std::vector<StaticLootItem> itemList;
  DESCRIBED_CLASS(StaticLootTable)

 protected:
  std::vector<Candidate> PrepareItemList(const RandomItemOptions& options, float lootMetaLevel,
                                         const Filter& filter) override;
};

// Every definition below a folder is an entry, by its name.
class AutoStaticLootTable : public StaticLootTable {
 public:
  std::string folder;
  DESCRIBED_CLASS(AutoStaticLootTable)

 protected:
  void OnLoaded() override;
};
