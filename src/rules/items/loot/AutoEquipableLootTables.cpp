/*
 * Feeds the automatic tables with weapons, helmets, scrap or utils and narrows them to one class
 * of fighter. Each LoadList picks a list of the item manager; the shared PrepareItemList adds the
 * class check to the caller's filter and lets AutoDynamicLootTable do the weighing.
 */
#include "rules/items/loot/AutoEquipableLootTables.h"

#include "rules/items/QevEquipableItemManager.h"

DESCRIBE(AutoEquipableLootTable) {
  type.Base<AutoDynamicLootTable>();
  FIELDS(fighterType);
}
DESCRIBE(AutoWeaponLootTable) { type.Base<AutoEquipableLootTable>(); }
DESCRIBE(AutoHelmetLootTable) { type.Base<AutoEquipableLootTable>(); }
DESCRIBE(AutoScrapLootTable) { type.Base<AutoEquipableLootTable>(); }
DESCRIBE(AutoUtilLootTable) {
  type.Base<AutoEquipableLootTable>();
  FIELDS(utilsType);
}

namespace {
// Copies the pointers into a list of the base type, which LoadList has to return; the items
// themselves are not copied.
std::vector<const GenericItemPrefab*> All(const QevEquipableItemManager::Items& items) {
  return {items.begin(), items.end()};
}
QevEquipableItemManager& Items() { return QevEquipableItemManager::Instance(); }
}  // namespace

std::vector<GenericLootTable::Candidate> AutoEquipableLootTable::PrepareItemList(const RandomItemOptions& options,
                                                                                 float lootMetaLevel,
                                                                                 const Filter& filter) {
  return AutoDynamicLootTable::PrepareItemList(options, lootMetaLevel, [&](const GenericLootInfo& info) {
    // The cast is unchecked: every list that a subclass loads must hold only equipable items whose
    // loot entry points to such an item.
    auto& item = static_cast<const EquipableItemPrefab&>(*info.item);
    // The class is checked first, so the caller's filter sees only items that passed it. An empty
    // filter lets everything through.
    return (fighterType == FighterTypes::ALL || item.equipmentInfo.canBeUsedBy == fighterType) &&
           (!filter || filter(info));
  });
}

std::vector<const GenericItemPrefab*> AutoWeaponLootTable::LoadList() const { return All(Items().WeaponsList()); }
std::vector<const GenericItemPrefab*> AutoHelmetLootTable::LoadList() const { return All(Items().HelmetsList()); }
std::vector<const GenericItemPrefab*> AutoScrapLootTable::LoadList() const { return All(Items().ScrapList()); }
std::vector<const GenericItemPrefab*> AutoUtilLootTable::LoadList() const {
  // Any type other than UTIL1 gets the second list.
  return All(utilsType == EquipableType::UTIL1 ? Items().Utils1List() : Items().Utils2List());
}
