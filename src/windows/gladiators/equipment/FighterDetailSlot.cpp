/*
 * Draws one equipment place of a gladiator and reports a press with its slotType. Show decides
 * whether the class has the place and whether it is unlocked, then Initialize writes the result
 * into the Slot beside it and sets up the thumbnail.
 */
#include "windows/gladiators/equipment/FighterDetailSlot.h"

#include "core/texts/VeltrinLocalization.h"
#include "data/gladiators/FighterData.h"
#include "engine/ui/token.h"
#include "rules/gladiators/classes/FighterClasses.h"
#include "rules/gladiators/levels/FighterLevels.h"
#include "rules/items/QevEquipableItemManager.h"
#include "windows/common/VeltrinButton.h"
#include "windows/common/popups/WhyNot.h"
#include "windows/common/thumbnails/Thumbnail.h"

Event<SlotType> FighterDetailSlot::onSlotTouch;

DESCRIBE(FighterDetailSlot) {
  type.Base<QevSlotUI>();
  FIELDS(slotType, defaultItemImg, itemThumbnail);
}

void FighterDetailSlot::OnCreate() {
  Get<VeltrinButton>()->OnClickEvent.Add(this, [this](Object&) { onSlotTouch.Raise(slotType); });
  // Initialize may run while the thumbnail is not active, and ShowThumbnail then draws nothing;
  // this draws it once it is shown.
  itemThumbnail->onShow.Add(this, &FighterDetailSlot::ShowThumbnail);
}

bool FighterDetailSlot::Show(const FighterData& fighter) {
  WeaponCatchingTypes hands = FighterClasses::GetCatchingType(fighter.type);
  bool isLeft = slotType == SlotType::LeftWeapon, isRight = slotType == SlotType::RightWeapon;
  // HERO and NO_WEAPONS classes have no places at all, helmet and utility included. RIGHT_ONLY
  // hides just the left weapon and LEFT_ONLY just the right one.
  bool exists = fighter.type != FighterTypes::HERO && hands != WeaponCatchingTypes::NO_WEAPONS &&
                !(isLeft && hands == WeaponCatchingTypes::RIGHT_ONLY) &&
                !(isRight && hands == WeaponCatchingTypes::LEFT_ONLY);
  object->SetActive(exists);
  if (!exists) return false;
  bool isSecond = slotType == SlotType::Utility2;
  UnlockTypes needed = slotType == SlotType::Head ? UnlockTypes::Helmet : UnlockTypes::UtilSlot;
  // Weapon places need no unlock. Both utility places share UtilSlot, and the 1 asks for the
  // second of them.
  bool isOpen = isLeft || isRight || fighter.HasUnlock(needed, isSecond ? 1 : -1);
  int opensAt = isOpen ? 0 : FighterLevels::GetUnlockLevel(fighter.initialRank, needed, isSecond);
  Initialize(fighter.GetItem(slotType), opensAt, isOpen);
  return isOpen;
}

void FighterDetailSlot::Initialize(const Item& shown, int unlockAtLvl, bool unlocked) {
  // A locked place drops its item, so kind stays null below and no icon, level or thumbnail of it
  // appears.
  item = unlocked ? shown : nullptr;
  Slot& slot = *Get<Slot>();
  auto* kind = item ? QevEquipableItemManager::Instance().GetItemPrefabObjectData(item->objPath) : nullptr;
  slot.state = !unlocked ? SlotState::Locked : kind ? SlotState::Filled : SlotState::Empty;
  slot.reason = unlocked ? "" : FighterLevels::GetReadableRankAndMetaLevel(unlockAtLvl);
  slot.icon = kind ? "" : defaultItemImg;
  // The Slot gets the rarity counted from 1: an enum value of 2 becomes 3. A place without an item
  // gets 1.
  slot.rarity = kind ? int(kind->equipmentInfo.rarity) + 1 : 1;
  slot.level = kind ? std::to_string(kind->equipmentInfo.GetRelativeLevel()) : "";
  Get<VeltrinButton>()->SetInteractable(unlocked);
  WhyNot::Say(slot, unlocked ? "" : VeltrinLocalization::Get("ITEM_PLACE_COMES_LATER"));
  itemThumbnail->object->SetActive(kind != nullptr);
  ShowThumbnail();
}

void FighterDetailSlot::ShowThumbnail() {
  if (item && itemThumbnail->IsActiveAndEnabled())
    ItemThumbnailsDrawerHelper::DrawThumbnail(*itemThumbnail, item->objPath);
}

void FighterDetailSlot::ShowBetter(bool isBetterOwned) { Get<Slot>()->better = isBetterOwned; }
void FighterDetailSlot::Select(bool select) { Get<Slot>()->picked = select; }
