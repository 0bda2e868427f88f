/*
 * Ties the item component to the manager that knows the kinds, and works out an item's price from
 * its forge level.
 */
#include "rules/items/EquipableItem.h"

#include "rules/items/ForgeWeaponSO.h"
#include "rules/items/QevEquipableItemManager.h"

DESCRIBE(EquipableItem) { type.Base<Component>(); }

const EquipableItemPrefab* EquipableItem::Find(const std::string& objPath) const {
  return QevEquipableItemManager::Instance().GetItemPrefabObjectData(objPath);
}

int EquipableItem::GetItemSellValue(EquipableItemData& item, const EquipableItemPrefab& itemSO) {
  const ForgeWeaponSO* forge = QevEquipableItemManager::GetWeaponScriptable();
  // The fraction is cut off: a multiplier of 1.5 on a price of 25 gives 37.
  return forge ? int(forge->GetSellPriceMultiplier(item.GetForgeLevel(true)) * float(itemSO.equipmentInfo.sellPrice))
               : 0;
}
