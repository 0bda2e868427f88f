/*
 * Decides whether a gladiator may wear an item, from the item's kind, class and rank and the
 * unlock its slot needs.
 */
#include "rules/gladiators/classes/FighterItems.h"

#include "rules/items/EquipableItemPrefab.h"

bool FighterItems::CanEquip(const FighterData& fighter, const EquipableItemPrefab* item) {
  if (!item) return false;
  const EquipableItemDefinition& info = item->equipmentInfo;
  if (info.type == EquipableType::SCRAP || info.type == EquipableType::FORGEWILDCARD) return false;
  if (info.canBeUsedBy != FighterTypes::ALL && info.canBeUsedBy != fighter.type) return false;
  // The minimum itself is enough: with a minimum of 3, rank 3 passes and rank 2 does not.
  if (fighter.lvlData.rank < info.minimumRankForEquip) return false;
  switch (info.slotType) {
    case SlotType::Utility1:
      return fighter.HasUnlock(UnlockTypes::UtilSlot);
    // Both utility slots hang on the same unlock; the second asks for it with 1. Slots not listed
    // here, such as the weapons, need none.
    case SlotType::Utility2:
      return fighter.HasUnlock(UnlockTypes::UtilSlot, 1);
    case SlotType::Head:
      return fighter.HasUnlock(UnlockTypes::Helmet);
    default:
      return true;
  }
}
