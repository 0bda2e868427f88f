/*
 * Shows the items for one place of a gladiator and keeps the rows in step with what is worn. Open
 * closes whatever is shown and fills the rows from GladiatorEquipment::GetChoices; Refresh works
 * out each row again from the Choice it already shows, without sorting.
 */
#include "windows/gladiators/equipment/FighterDetailItemsOverlay.h"

#include "engine/ui/scroll_view.h"
#include "engine/ui/text.h"
#include "rules/gladiators/classes/FighterItems.h"
#include "rules/items/EquipableItemPrefab.h"
#include "windows/common/VeltrinButton.h"
#include "windows/common/popups/ErrorMessageManager.h"

Event<bool, SlotType> FighterDetailItemsOverlay::onOpenClose;
Event<EquipableType> FighterDetailItemsOverlay::OnWeaponsViewed;

DESCRIBE(FighterDetailItemsOverlay) {
  type.Base<Component>();
  FIELDS(itemsList, itemTypeTxt, closeBtn);
}

void FighterDetailItemsOverlay::OnCreate() {
  closeBtn->OnClickEvent.Add(this, [this](Object&) { Close(); });
}

void FighterDetailItemsOverlay::Open(const Gladiator& fighter, FighterStats& stats, SlotType place) {
  // Has to be worked out before Close, which makes the object inactive.
  bool isSame = object->IsActiveSelf() && slot == place && fighter_ == fighter;
  // Going from Head to Utility1 raises (false, Head) and then (true, Utility1), so slot may change
  // only after this call.
  Close();
  if (isSame) return;
  auto choices = GladiatorEquipment::GetChoices(*fighter, stats, place);
  if (choices.empty()) return ErrorMessageManager::Tell({"NO_COMPATIBLE_ITEMS_ERROR"});
  fighter_ = fighter;
  slot = place;
  object->SetActive(true);
  itemsList.Show(choices, [](FighterDetailItemSelect& row, auto& choice) { row.Initialize(choice); });
  object->GetInChildren<ScrollView>()->SetOffset(0);
  OnWeaponsViewed.Raise(choices.front().kind->equipmentInfo.type);
  onOpenClose.Raise(true, slot);
}

void FighterDetailItemsOverlay::Close() {
  if (!object->IsActiveSelf()) return;
  itemsList.Clear();
  object->SetActive(false);
  onOpenClose.Raise(false, slot);
}

void FighterDetailItemsOverlay::Refresh(FighterStats& stats) {
  // fighter_ is null until the first successful Open; there are no rows then, so the loop doesn't
  // reach it.
  auto worn = fighter_ ? fighter_->GetItem(slot) : nullptr;
  for (int i = 0; i < itemsList.Count(); ++i) {
    GladiatorEquipment::Choice choice = itemsList[i].Shown();
    choice.isEquipped = worn && worn->id == choice.item->id;
    // A worn item passes without CanEquip, as in GetChoices.
    choice.isEquipable &= choice.isEquipped || FighterItems::CanEquip(*fighter_, choice.kind);
    if (choice.isEquipable) choice.powerDiff = GladiatorEquipment::GetPowerDiff(*fighter_, stats, choice, slot);
    itemsList[i].Initialize(choice);
  }
}
