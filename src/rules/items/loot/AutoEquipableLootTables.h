/*
 * Declares one table for each kind of equipable item over a common base. The base holds the class
 * restriction and applies it while candidates are prepared; a concrete table only says which items
 * there are, through LoadList. A new kind therefore needs its own LoadList and inherits the rest.
 */
#pragma once
#include "data/enums/EquipableType.h"
#include "data/enums/FighterTypes.h"
#include "rules/items/loot/AutoDynamicLootTable.h"

// The automatic tables over equipable items; each may be for one class of gladiators only.
class AutoEquipableLootTable : public AutoDynamicLootTable {
 public:
  // ALL switches the class check off; any other value must equal the item's canBeUsedBy.
  FighterTypes fighterType = FighterTypes::ALL;
  static const Type& StaticType();
  static void Describe(TypeBuilder<AutoEquipableLootTable>& type);

 protected:
  // Wraps the filter rather than the list, so rarity and tag are still checked by the base.
  std::vector<Candidate> PrepareItemList(const RandomItemOptions& options, float lootMetaLevel,
                                         const Filter& filter) override;
};

class AutoWeaponLootTable : public AutoEquipableLootTable {
 public:
  DESCRIBED_CLASS(AutoWeaponLootTable)

 protected:
  std::vector<const GenericItemPrefab*> LoadList() const override;
};

class AutoHelmetLootTable : public AutoEquipableLootTable {
 public:
  DESCRIBED_CLASS(AutoHelmetLootTable)

 protected:
  std::vector<const GenericItemPrefab*> LoadList() const override;
};

class AutoUtilLootTable : public AutoEquipableLootTable {
 public:
  // Chooses between the two util lists when the table is drawn from, not when it is loaded.
  EquipableType utilsType = EquipableType::UTIL1;
  DESCRIBED_CLASS(AutoUtilLootTable)

 protected:
  std::vector<const GenericItemPrefab*> LoadList() const override;
};

class AutoScrapLootTable : public AutoEquipableLootTable {
 public:
  DESCRIBED_CLASS(AutoScrapLootTable)

 protected:
  std::vector<const GenericItemPrefab*> LoadList() const override;
};
