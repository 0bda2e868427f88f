// What the player does on a gladiator's page.
#include "core/sound/SoundManager.h"
#include "core/texts/VeltrinLocalization.h"
#include "data/player/CurrentGame.h"
#include "data/storage/SaveSoon.h"
#include "engine/anim/animator.h"
#include "rules/gladiators/FighterManager.h"
#include "rules/gladiators/models/FighterFigure.h"
#include "windows/common/popups/ErrorMessageManager.h"
#include "windows/common/prices/QevBuySellWindow.h"
#include "windows/gladiators/GladiatorCity.h"
#include "windows/gladiators/equipment/FighterDetailConsumablesOverlay.h"
#include "windows/gladiators/equipment/FighterDetailSlot.h"
#include "windows/gladiators/fighter/FighterDetailView.h"
#include "windows/gladiators/fighter/FighterWindow.h"
#include "windows/gladiators/hiring/GladiatorPresentationWindow.h"
#include "windows/looks/CustomizationWindow.h"

namespace {
// An empty text means the action went through, so callers can pass on whatever they got back
// without testing it first.
void Tell(const std::string& refusal) {
  if (!refusal.empty()) ErrorMessageManager::Instance().ShowError(refusal);
}
}  // namespace

// Potions and item list are not open together: this closes the potions first, and
// OnCosumablesSelect closes the items first.
void FighterDetailView::OnSlotTouch(SlotType slot) {
  consumableOverlay->Close();
  itemsOverlay->Open(currentFighter_, *stats_, slot);
}

// The actions give way while the item list is open. Just the places of this slot type are marked
// or unmarked, the others keep their look.
void FighterDetailView::OnOpenCloseOverlay(bool isOpened, SlotType slot) {
  actionsGroup->SetActive(!isOpened);
  for (FighterDetailSlot* place : Places())
    if (place->slotType == slot) place->Select(isOpened);
}

// The event brings just the item, so the place is asked from the overlay. No item means taking
// off. When Equip refuses, nothing has changed, so the page is left as it is.
void FighterDetailView::OnEquipItem(const GladiatorEquipment::Item& item) {
  SlotType slot = itemsOverlay->Place();
  if (!GladiatorEquipment::Equip(*currentFighter_, item, slot))
    return Tell(VeltrinLocalization::Get("NO_LONGER_AVAILABLE"));
  // Stats come first: SetStats replaces stats_, and both SetUnlocks and the item list work with
  // the new ones.
  SetStats(true);
  SetUnlocks();
  itemsOverlay->Refresh(*stats_);
  // The model is built asynchronously and may not be there yet; then there is nothing to dress.
  if (Object* model = parent->FighterGO()) {
    if (auto* figure = model->GetInChildren<FighterFigure>()) figure->InitializeFighter(currentFighter_, true);
    if (auto* animator = model->GetInChildren<Animator>()) animator->SetTrigger("equip");
  }
  SoundManager::PlayUI(slot == SlotType::RightWeapon  ? weaponsSound
                       : slot == SlotType::LeftWeapon ? shieldsSound
                                                      : utilsSound);
}

void FighterDetailView::ShowPotions(bool on) {
  statsGroup->SetActive(!on);
  consumablesGroup->SetActive(on);
  // Either overlay hides the actions, so closing the potions brings them back only if the item
  // list is closed too.
  actionsGroup->SetActive(!on && !itemsOverlay->object->IsActiveSelf());
}

void FighterDetailView::OnCosumablesSelect(Object&) {
  // The same button opens and closes.
  if (consumableOverlay->object->IsActiveSelf()) return consumableOverlay->Close();
  itemsOverlay->Close();
  if (!consumableOverlay->Open(currentFighter_)) return;
  // Set before Refresh, which writes the unit behind the health; a heal during the last visit may
  // have changed it.
  healthUnit_ = " %";
  Refresh();
  ShowPotions(true);
}

void FighterDetailView::ConsumableUsedHandler(ConsumableType kind, FighterData& fighter) {
  // The event tells of whichever gladiator used something. Addresses are compared, so a copy of
  // the shown one does not count.
  if (&fighter != currentFighter_.get()) return;
  // From here on "75 %" reads "75%".
  if (kind == ConsumableType::HEALING) healthUnit_ = "%";
  FighterManager::RefreshPower(fighter);
  SetStats(true);
  Refresh();
  if (consumableOverlay->object->IsActiveSelf()) consumableOverlay->Refresh();
  // Raised last, when the page already shows the new values.
  onConsumableUsed.Raise();
}

void FighterDetailView::OnHealTouch(Object&) { Tell(GladiatorCity::Get().OpenInfirmary(currentFighter_)); }
void FighterDetailView::OnTrainTouch(Object&) { Tell(GladiatorCity::Get().OpenTraining(currentFighter_)); }
void FighterDetailView::OnPromoteOrLevelUp(Object&) { parent->OpenPromoteFighter(currentFighter_, false, true); }

void FighterDetailView::OnCustomizationButton(Object&) {
  QevWindow::Of<CustomizationWindow>().OpenWithFighter(currentFighter_, false);
}

void FighterDetailView::OnSellTouch(Object&) {
  Offer offer = GladiatorCity::OfferSale(*currentFighter_);
  if (offer.refusal) return Tell(offer.refusal.Text());
  const bool keepsSome = std::ranges::any_of(currentFighter_->GetAllItems(), [](auto& item) { return item->locked; });
  QevBuySellWindow::Instance().Open(
      VeltrinLocalization::Get("SELL_GLADIATOR"),
      VeltrinLocalization::Get(keepsSome ? "SELL_GLADIATOR_WITH_LOCKED" : "SELL_GLADIATOR_DESCRITIPTION",
                               {GladiatorWords::GetGladiatorName(*currentFighter_)}),
      offer,
      [self = Ref(this), fighter = currentFighter_] {
        // The answer may come when the page shows somebody else or is gone. The captured pointer
        // keeps the sale on the gladiator the offer was made for, and self is checked only before
        // closing.
        if (GladiatorCity::Get().SellGladiator(fighter) && self) self->parent->Close(true);
      },
      currentFighter_);
}

void FighterDetailView::ShareFighterButton_OnClickEvent(Object&) {
  // Held in a variable of its own, so that closing the windows cannot change who is presented.
  Gladiator shown = currentFighter_;
  QevWindow::CloseAll();
  QevWindow::Of<GladiatorPresentationWindow>().Open(shown, true, nullptr, true, false);
}

bool FighterDetailView::Rename(FighterData& fighter, const std::string& name) {
  // False also spares the window a redraw, as FighterWindow::OnNameWritten stops there.
  if (name == fighter.name) return false;
  FighterManager::SetFighterName(fighter, name);
  SaveSoon();
  return true;
}
