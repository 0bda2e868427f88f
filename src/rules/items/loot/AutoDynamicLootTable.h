#pragma once
#include "engine/base/curve.h"
#include "rules/items/GenericItemPrefab.h"
#include "rules/items/loot/GenericLootTable.h"

// Draws among all items of some kind: an item weighs more the nearer its own level is to that of the draw.
class AutoDynamicLootTable : public GenericLootTable {
 public:
  Curve generalCurve;          // weight by distance: -1 and 1 are the two below
  float lowerCurveClamp = 5;   // levels below that of the draw
  float upperCurveClamp = 3;   // levels above it
  bool allowNullItems = true;  // else a draw without a result is repeated at lower levels
  float nothingWeight = 0;     // of coming up with nothing

  const GenericLootInfo* RandomItem(RandomItemOptions& options, float lootMetaLevel, const Filter& filter,
                                    bool reduceChance) override;
  const GenericLootInfo* RandomItemAllowNullItem(RandomItemOptions& options, float lootMetaLevel, const Filter& filter,
                                                 bool reduceChance) {
    return GenericLootTable::RandomItem(options, lootMetaLevel, filter, reduceChance);
  }
  static const Type& StaticType();
  static void Describe(TypeBuilder<AutoDynamicLootTable>& type);

 protected:
  virtual std::vector<const GenericItemPrefab*> LoadList() const = 0;
  std::vector<Candidate> PrepareItemList(const RandomItemOptions& options, float lootMetaLevel,
                                         const Filter& filter) override;

 private:
  GenericLootInfo nothing_;
};
