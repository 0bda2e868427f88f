/*
 * Shows one item as a row to choose and reports a press through the static onSelectItem.
 * Initialize keeps a copy of the Choice and draws from it, and OnTouch decides from that same
 * copy, so a row has to be initialized again after the gladiator's equipment changes.
 */
#include "windows/gladiators/equipment/FighterDetailItemSelect.h"

#include "engine/base/figures.h"
#include "engine/ui/image.h"
#include "engine/ui/surface.h"
#include "windows/common/popups/ErrorMessageManager.h"

Event<const GladiatorEquipment::Item&> FighterDetailItemSelect::onSelectItem;

DESCRIBE(FighterDetailItemSelect) {
  type.Base<QevItemSlotBase>();
  FIELDS(arrowImg, arrowParent, equippedText);
}

void FighterDetailItemSelect::OnCreate() {
  QevItemSlotBase::OnCreate();
  Get<VeltrinButton>()->OnClickEvent.Add(this, &FighterDetailItemSelect::OnTouch);
}

void FighterDetailItemSelect::Initialize(const Choice& choice) {
  // What was just put on is not taken off by the same finger.
  if (choice_.item == choice.item && choice_.isEquipped != choice.isEquipped) Get<VeltrinButton>()->Rest();
  choice_ = choice;
  QevItemSlotBase::Initialize(choice.item);
  if (!choice.isEquipable) DisableWeapon();
  rang->tone = choice.isEquipable ? Tone::Second : Tone::Loss;
  equippedText->object->SetActive(choice.isEquipped);
  // Without this check a powerDiff of 0 would show as a downward arrow in the tone of a loss.
  const bool makesADifference = choice.isEquipable && choice.powerDiff != 0;
  for (Rect* part : {static_cast<Rect*>(arrowImg.Get()), static_cast<Rect*>(arrowParent.Get())})
    part->object->SetActive(makesADifference);
  arrowImg->icon = choice.powerDiff > 0 ? "arrow-up" : "arrow-down";
  arrowParent->tone = choice.powerDiff > 0 ? Tone::Gain : Tone::Loss;
  arrowParent->text = Signed(choice.powerDiff);
  // GetChoices marks a worn item as wearable too, so isEquipped is tested first; otherwise it
  // would look like a plain Card.
  Get<SurfaceButton>()->look = choice.isEquipped    ? SurfaceLook::Picked
                               : choice.isEquipable ? SurfaceLook::Card
                                                    : SurfaceLook::Locked;
}

void FighterDetailItemSelect::OnTouch(Object&) {
  if (choice_.isEquipable) return onSelectItem.Raise(choice_.isEquipped ? nullptr : choice_.item);
  ErrorMessageManager::Tell({"FIGHTER_WEAPON_ERROR_RANK"}, false);
}
