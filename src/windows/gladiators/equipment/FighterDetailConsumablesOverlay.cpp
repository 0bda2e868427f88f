/*
 * Lists the consumables for one gladiator and uses one when its row is pressed. Open takes the
 * choices once from ConsumableChoice::GetAll; Refresh then drops what is used up and asks for the
 * refusals again, without sorting. A press hands the row's own copy of its choice to UseConsumable
 * and tells the player the result. Close clears the rows and raises onOpenClose.
 */
#include "windows/gladiators/equipment/FighterDetailConsumablesOverlay.h"

#include "data/player/BelongingsRecords.h"
#include "data/player/CurrentGame.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/surface.h"
#include "engine/ui/text.h"
#include "rules/items/ItemLooks.h"
#include "rules/items/consumables/QevConsumableItemManager.h"
#include "windows/common/VeltrinButton.h"
#include "windows/common/popups/ErrorMessageManager.h"
#include "windows/common/thumbnails/Thumbnail.h"
#include "windows/items/stores/QevItemWindow.h"

Event<> FighterDetailConsumablesOverlay::onOpenClose;

DESCRIBE(FighterDetailConsumableSelect) {
  type.Base<Component>();
  FIELDS(icon, consumableTypeSprite, value, nameTxt, infoButton);
}
DESCRIBE(FighterDetailConsumablesOverlay) {
  type.Base<Component>();
  FIELDS(itemsList, closeBtn);
}

void FighterDetailConsumableSelect::OnCreate() {
  Get<VeltrinButton>()->OnClickEvent.Add(this, &FighterDetailConsumableSelect::OnTouch);
  infoButton->OnClickEvent.Add(this, [this](Object&) { QevWindow::Of<QevItemWindow>().Open(choice_.item); });
}

void FighterDetailConsumableSelect::Initialize(const ConsumableChoice& choice, FighterData& target) {
  // A row can be given another item when the list is filled again. An item of the same objPath
  // leads to TakeNext, one of another objPath to Rest; a row filled for the first time, or with
  // the same item, does neither.
  if (auto& button = *Get<VeltrinButton>(); choice_.item && choice_.item != choice.item) {
    if (choice_.item->objPath == choice.item->objPath)
      button.TakeNext();
    else
      button.Rest(VeltrinButton::FIRST_LOOK);  // what is used up doesn't come back
  }
  choice_ = choice;
  fighter = &target;
  auto& info = choice.kind->GetConsumableItemDefinition();
  bool canBeUsed = choice.refusal.empty();
  ItemThumbnailsDrawerHelper::DrawThumbnail(*icon, choice.item->objPath);
  consumableTypeSprite->icon = choice.kind->consumableIcon;
  consumableTypeSprite->tint = ItemLooks::Get().GetColorForRarity(info.rarity);
  infoButton->object->Get<Button>()->fill = ItemLooks::GetFillForRarity(info.rarity);
  icon->grey = consumableTypeSprite->grey = canBeUsed ? 0 : 1;
  value->text = info.GetFormattedValue();
  value->colour = info.valueColor;
  value->tone = canBeUsed ? Tone::Gain : Tone::Second;
  nameTxt->text = info.GetLocalizedName();
  Get<SurfaceButton>()->look = canBeUsed ? SurfaceLook::Card : SurfaceLook::Locked;
}

// The page hears of what was used, and fills the list again.
void FighterDetailConsumableSelect::OnTouch(Object&) {
  ErrorMessageManager::Tell({QevConsumableItemManager::Instance().UseConsumable(choice_.item, fighter)});
}

void FighterDetailConsumablesOverlay::OnCreate() {
  closeBtn->OnClickEvent.Add(this, [this](Object&) { Close(); });
}

bool FighterDetailConsumablesOverlay::Open(const Gladiator& fighter) {
  choices_ = ConsumableChoice::GetAll(*fighter);
  // Close also hides a list that is still open for an earlier gladiator; if the overlay is already
  // inactive, it does nothing.
  if (choices_.empty()) {
    ErrorMessageManager::Tell({"NO_CONSUMABLES_ERROR"});
    Close();
    return false;
  }
  // Must be set before Refresh, which asks for refusals with it and hands the rows a plain
  // pointer. This shared pointer is what keeps the gladiator alive for them.
  fighter_ = fighter;
  object->SetActive(true);
  object->GetInChildren<ScrollView>()->SetOffset(0);
  Refresh();
  return true;
}

void FighterDetailConsumablesOverlay::Refresh() {
  auto left = CurrentGame::Belongings().inventoryConsumable.GetAllItems(true);
  // GetAll is not called again, as it would sort anew: an item that is refused since the last use
  // would jump to the end. Items gained after Open are therefore not listed until the next Open.
  std::erase_if(choices_, [&](auto& choice) { return std::ranges::find(left, choice.item) == left.end(); });
  for (ConsumableChoice& choice : choices_) choice.refusal = choice.kind->CanBeUsed(*fighter_);
  itemsList.Show(choices_, [this](auto& row, auto& choice) { row.Initialize(choice, *fighter_); });
}

void FighterDetailConsumablesOverlay::Close() {
  // A second Close returns here, so listeners hear of each closing once.
  if (!object->IsActiveSelf()) return;
  itemsList.Clear();
  object->SetActive(false);
  onOpenClose.Raise();
}
