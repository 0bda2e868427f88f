/*
 * Finds the items for a place of a gladiator, rates what each would change, and swaps them with
 * the armory. GetChoices combines TypeFor, CanEquip and GetPowerDiff into a sorted list. Equip
 * settles the armory first and changes the gladiator only once that has worked.
 */
#include "windows/gladiators/equipment/GladiatorEquipment.h"

#include "data/player/BelongingsRecords.h"
#include "data/player/CurrentGame.h"
#include "data/storage/SaveSoon.h"
#include "rules/gladiators/FighterManager.h"
#include "rules/gladiators/classes/FighterItems.h"
#include "rules/items/QevEquipableItemManager.h"

// Only SWORD_SHIELD holds a different type in each hand. Other classes leave the switch and get
// one type for both, so DUAL_WEAPON gives DUAL for left and right; a class not named at the end
// gives NONE.
EquipableType GladiatorEquipment::TypeFor(SlotType slot, FighterTypes fighterType) {
  switch (slot) {
    case SlotType::Head:
      return EquipableType::HELMET;
    case SlotType::Utility1:
      return EquipableType::UTIL1;
    case SlotType::Utility2:
      return EquipableType::UTIL2;
    case SlotType::Generic:
      return EquipableType::NONE;
    case SlotType::LeftWeapon:
      if (fighterType == FighterTypes::SWORD_SHIELD) return EquipableType::SHIELD;
      break;
    case SlotType::RightWeapon:
      if (fighterType == FighterTypes::SWORD_SHIELD) return EquipableType::ONEHAND;
      break;
  }
  return fighterType == FighterTypes::DUAL_WEAPON  ? EquipableType::DUAL
         : fighterType == FighterTypes::SPEAR      ? EquipableType::SPEAR
         : fighterType == FighterTypes::TWO_HANDED ? EquipableType::TWOHANDS
                                                   : EquipableType::NONE;
}

int GladiatorEquipment::GetPowerDiff(const FighterData& fighter, FighterStats& stats, const Choice& choice,
                                     SlotType slot) {
  // The definition belongs to the kind of item, so the slot is set in a copy. A DUAL weapon can
  // thus be rated for either hand.
  EquipableItemDefinition placed = choice.kind->equipmentInfo;
  placed.slotType = slot;
  return FighterStatsSetUp::IsFighterBetterEquipped(fighter, stats, placed, choice.item);
}

std::vector<GladiatorEquipment::Choice> GladiatorEquipment::GetChoices(const FighterData& fighter, FighterStats& stats,
                                                                       SlotType slot) {
  std::vector<Choice> choices;
  EquipableType wanted = TypeFor(slot, fighter.type);
  auto add = [&](const Item& item, bool isEquipped) {
    auto* kind = QevEquipableItemManager::Instance().GetItemPrefabObjectData(item->objPath);
    if (!kind) return;
    const EquipableItemDefinition& info = kind->equipmentInfo;
    bool fits = info.type == wanted && (info.canBeUsedBy == FighterTypes::ALL || info.canBeUsedBy == fighter.type);
    // What is worn is listed even if its type or class doesn't match, so that it can still be
    // taken off.
    if (isEquipped || fits)
      choices.push_back({item, kind, isEquipped || FighterItems::CanEquip(fighter, kind), isEquipped});
  };
  for (auto& item : CurrentGame::Belongings().armory.GetAllItems(true)) add(item, false);
  // Equip takes a worn item out of the armory, so the loop above doesn't find it.
  if (auto worn = fighter.GetItem(slot)) add(worn, true);
  for (Choice& choice : choices)
    if (choice.isEquipable) choice.powerDiff = GetPowerDiff(fighter, stats, choice, slot);
  std::stable_sort(choices.begin(), choices.end(), [](const Choice& a, const Choice& b) {
    // Wearable items come first, then the larger gain: differences of -2, 5 and 0 end up as 5, 0,
    // -2.
    return a.isEquipable != b.isEquipable ? a.isEquipable : a.powerDiff > b.powerDiff;
  });
  return choices;
}

bool GladiatorEquipment::Equip(FighterData& fighter, const Item& item, SlotType slot) {
  BelongingsRecords& game = CurrentGame::Belongings();
  Item worn = fighter.GetItem(slot);
  // Nothing has changed yet if this refuses. A null item skips the check, and the call then only
  // takes off what is worn.
  if (item && !game.armory.FindItem(item->id) && !game.armory.FindItemInCollection(item->id, game.armory.overflowItems))
    return false;
  // The new item leaves first, which can free the place that the worn one needs. If the worn one
  // is still refused, the new one is put back and the gladiator stays as it was.
  if (item) game.RemoveArmoryItem(item, false);
  if (worn && !game.AddArmoryItem(worn, false)) {
    if (item) game.AddArmoryItem(item, false);
    return false;
  }
  if (worn) fighter.RemoveItem(worn);
  if (item) fighter.AddItem(item, slot);
  // Comes after both moves, so that the power is worked out from the new equipment before the save
  // is asked for.
  FighterManager::RefreshPower(fighter);
  FighterManager::Instance().customization.UpdatePlayerItemsRaritiesForBotsGeneration();
  SaveSoon("Equip");
  return true;
}
