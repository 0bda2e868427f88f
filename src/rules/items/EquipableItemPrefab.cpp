/*
 * Completes an item once its file is loaded and puts its model into the scene. What the type
 * decides, slot and weapon class, is worked out here and replaces whatever the file says.
 */
#include "rules/items/EquipableItemPrefab.h"

#include "engine/render/model_view.h"
#include "engine/world/world.h"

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

Object& GenericItemPrefab::InstantiateModel(const std::string& model, const std::string& material) const {
  Object& object = World::Get().Create(name);
  ModelView& view = object.Add<ModelView>();
  view.model = model.empty() ? GetItemDefinition().model : model;
  view.swaps = material;
  return object;
}

void EquipableItemPrefab::OnLoaded() {
  GenericItemPrefab::OnLoaded();
  equipmentInfo.slotType = EquipableItemDefinition::SlotOf(equipmentInfo.type);
  // Helmets and utilities have no class by type, so theirs stays as loaded.
  if (auto fighter = EquipableItemDefinition::ClassOfWeapon(equipmentInfo.type)) equipmentInfo.canBeUsedBy = *fighter;
  if (equipmentInfo.itemName.empty()) equipmentInfo.itemName = name;
}

std::string EquipableItemPrefab::GetModel(const std::string& visualFighter) const {
  auto found = models.find(visualFighter);
  // InstantiateModel takes the empty string as a call for the item's own model, so a look without
  // an entry needs no special case.
  return found == models.end() ? "" : found->second;
}
