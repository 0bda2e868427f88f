/*
 * Completes items as they are loaded, so that slot, user and name needn't be written in each file.
 */
#include "items/EquipableItemPrefab.h"

DESCRIBE(AutoDynamicLootItem) {
  type.Base<GenericLootInfo>();
  FIELDS(baseLootWeight);
}
DESCRIBE(GenericItemPrefab) {
  type.Base<AbstractLootItem>();
  FIELDS(loot);
}
DESCRIBE(EquipableItemPrefab) {
  type.Base<GenericItemPrefab>();
  FIELDS(equipmentInfo, models);
}

void GenericItemPrefab::OnLoaded() { loot.item = this; }

void EquipableItemPrefab::OnLoaded() {
  GenericItemPrefab::OnLoaded();
  // The slot always follows from the type, whatever the file says; the class does so only for
  // weapons that belong to one.
  equipmentInfo.slotType = EquipableItemDefinition::SlotOf(equipmentInfo.type);
  if (auto fighter = EquipableItemDefinition::ClassOfWeapon(equipmentInfo.type)) equipmentInfo.canBeUsedBy = *fighter;
  if (equipmentInfo.itemName.empty()) equipmentInfo.itemName = name;
}

std::string EquipableItemPrefab::GetModel(const std::string& visualFighter) const {
  auto found = models.find(visualFighter);
  // Empty when the item has no model for this figure.
  return found == models.end() ? "" : found->second;
}
