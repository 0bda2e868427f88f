#pragma once
#include "rules/items/EquipableItemDefinition.h"
#include "rules/items/GenericItemPrefab.h"

// A weapon, helmet or utility as a designer writes it, below "EquipableItems/".
class EquipableItemPrefab : public GenericItemPrefab {
 public:
  EquipableItemDefinition equipmentInfo;
  std::map<std::string, std::string> models;  // of a helmet, by the gladiator's look

  Rarity GetRarity() const override { return equipmentInfo.rarity; }
  const GenericItemDefinition& GetItemDefinition() const override { return equipmentInfo; }
  int GetLootMetalevel() const override { return equipmentInfo.lootMetalevel; }
  std::string GetModel(const std::string& visualFighter) const;  // empty: the item's own
  DESCRIBED_CLASS(EquipableItemPrefab)

 protected:
  void OnLoaded() override;
};
