#pragma once
#include "data/items/EquipableItemData.h"
#include "rules/items/CodeItem.h"
#include "rules/items/EquipableItemPrefab.h"

class EquipableItem : public CodeItem<EquipableItemData, EquipableItemPrefab> {
 public:
  // What the armoury pays for it in gold, and asks to give it back: more the better it is forged.
  static int GetItemSellValue(EquipableItemData& item, const EquipableItemPrefab& itemSO);
  DESCRIBED_CLASS(EquipableItem)

 protected:
  const EquipableItemPrefab* Find(const std::string& objPath) const override;
};
