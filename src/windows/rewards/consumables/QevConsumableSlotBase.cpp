/*
 * Fills a slot from an owned consumable and, in the storehouse, lets the player start, sell or
 * recover it. The base Initialize looks up the prefab by the item's path, sets the shared parts
 * and calls Configure for what a subclass adds. A booster whose type is already running isn't
 * started: the slot marks itself as selected, raises OnBoosterConflictSelected and waits for
 * CheckIfItemIsSelected. Whatever succeeds ends in Leave, which hides the slot and tells the
 * listeners.
 */
#include "windows/rewards/consumables/QevConsumableSlotBase.h"

#include "core/texts/VeltrinLocalization.h"
#include "data/player/CurrentGame.h"
#include "engine/base/figures.h"
#include "engine/base/log.h"
#include "engine/ui/button.h"
#include "rules/items/consumables/BoosterManager.h"
#include "windows/common/popups/ErrorMessageManager.h"
#include "windows/common/prices/Checkout.h"
#include "windows/common/prices/ResourceFollower.h"

Event<const ConsumableBoosterPrefab&> QevConsumableStorehouseSlotBase::OnBoosterConflictSelected;
Event<QevConsumableStorehouseSlotBase&> QevConsumableStorehouseSlotBase::OnConsumableSold;
Event<QevConsumableStorehouseSlotBase&> QevConsumableStorehouseSlotBase::OnConsumableRecovered;
Event<const QevConsumableStorehouseSlotBase::ItemPtr&> QevConsumableStorehouseSlotBase::OnInfo;

DESCRIBE(QevConsumableSlotBase) {
  type.Base<QevSlotUI>();
  FIELDS(border, icon, value, disabledText, type, content);
}
DESCRIBE(QevConsumableStorehouseSlotBase) {
  type.Base<QevConsumableSlotBase>();
  FIELDS(useButton, sellButton, infoButton, boosterTime, itemName);
}

void QevConsumableSlotBase::Initialize(ItemPtr item) {
  Item = std::move(item);
  itemInfoPrefab = QevConsumableItemManager::Instance().GetItemPrefabObjectData(Item->objPath);
  // Without a prefab the slot hides and returns early, leaving GetItemInfo null and Configure
  // uncalled.
  object->SetActive(itemInfoPrefab != nullptr);
  if (!itemInfoPrefab) return;
  const ConsumableItemDefinition& kind = itemInfoPrefab->GetConsumableItemDefinition();
  content->object->SetActive(true);
  disabledText->object->SetActive(false);
  value->text = kind.GetFormattedValue();
  value->colour = kind.valueColor;
  type->icon = itemInfoPrefab->consumableIcon;
  border->rarity = int(kind.rarity) + 1;
  icon->grey = 0;
  // Configure runs once Item and itemInfoPrefab are set, so an override may read both.
  Configure(kind);
  ShowIcon();
}

void QevConsumableSlotBase::ShowIcon() { ItemThumbnailsDrawerHelper::DrawThumbnail(*icon, Item->objPath); }

// An empty key greys the picture without giving a reason. Initialize undoes both the grey and the
// text.
void QevConsumableSlotBase::DisableConsumable(const std::string& error) {
  icon->grey = 1;
  disabledText->object->SetActive(!error.empty());
  if (!error.empty()) disabledText->text = Words::Key(error);
}

void QevConsumableSlotBase::CleanItem() {
  // The thumbnail is released before the item it belongs to is forgotten.
  RemoveCoroutine();
  content->object->SetActive(false);
  Item = nullptr;
  itemInfoPrefab = nullptr;
}

void QevConsumableStorehouseSlotBase::OnCreate() {
  useButton->OnClickEvent.Add(this, &QevConsumableStorehouseSlotBase::OnUse);
  sellButton->OnClickEvent.Add(this, &QevConsumableStorehouseSlotBase::OnSell);
  infoButton->OnClickEvent.Add(this, [this](Object&) { OnInfo.Raise(ItemPtr(Item)); });
}

void QevConsumableStorehouseSlotBase::Initialize(ItemPtr item, bool recovery) {
  isRecovery = recovery;
  IsSelected = false;
  // The old item is compared before the base call replaces it, so the buttons are reset only when
  // the slot really changes hands, not when the same item is shown again.
  if (Item && Item != item) {
    useButton->Rest(VeltrinButton::FIRST_LOOK);  // what is used up doesn't come back
    sellButton->TakeNext();
  }
  QevConsumableSlotBase::Initialize(std::move(item));
}

void QevConsumableStorehouseSlotBase::Configure(const ConsumableItemDefinition& kind) {
  auto* booster = dynamic_cast<const ConsumableBooster*>(&kind);
  itemName->text = kind.GetLocalizedName();
  boosterTime->object->SetActive(booster != nullptr);
  if (booster) boosterTime->text = booster->GetFormmatedDuration() + "H";
  // A booster that waits to be recovered can't be started, and a spectator gets neither button.
  useButton->object->SetActive(!(isRecovery && booster) && !CurrentGame::isSpectator);
  sellButton->object->SetActive(!CurrentGame::isSpectator);
  sellButton->Get<Button>()->label = Words::Key(isRecovery ? "RECOVER" : "SELL");
  // Sale and recovery show the same sellPrice; the flag tells the tag which of the two it is.
  sellButton->Get<PriceTag>()->Show({{ResourceTypes::HARD_COIN, kind.sellPrice}}, isRecovery);
}

// Only boosters can be used from here; other consumables answer with an error message.
void QevConsumableStorehouseSlotBase::OnUse(Object&) {
  if (GetItemInfo()->GetConsumableItemDefinition().IsBooster()) return UseBooster();
  ErrorMessageManager::Tell({ERROR_TRY_USE_CONSUMABLE});
}

void QevConsumableStorehouseSlotBase::UseBooster() {
  auto* booster = dynamic_cast<const ConsumableBoosterPrefab*>(GetItemInfo());
  if (!booster) return;
  // The choice is left to the player, so nothing is used up yet. IsSelected marks which slot the
  // later answer is meant for.
  if (BoosterManager::CheckIfBoostersAreActive(booster->GetBoosterItemDefinition().boosterType)) {
    IsSelected = true;
    return OnBoosterConflictSelected(*booster);
  }
  // UseConsumable returns an error text, and empty means success. After a failure the slot stays
  // as it is.
  if (!QevConsumableItemManager::Instance().UseConsumable(Item, nullptr).empty()) return;
  const ConsumableBooster& kind = booster->GetBoosterItemDefinition();
  ErrorMessageManager::Instance().ShowSuccess(
      VeltrinLocalization::Get("BOOSTER_BEGUN", {kind.GetLocalizedName(), Hours(kind.duration)}));
  Leave(OnConsumableSold);
}

void QevConsumableStorehouseSlotBase::CheckIfItemIsSelected(bool boosterUse) {
  auto* booster = dynamic_cast<const ConsumableBoosterPrefab*>(GetItemInfo());
  // The flag is cleared whatever the answer, so a refusal leaves nothing behind and slots that
  // didn't ask ignore the call. On a yes, the running booster is ended first, so that UseBooster
  // doesn't meet the same conflict again.
  if (!std::exchange(IsSelected, false) || !boosterUse || !booster) return;
  if (auto* running = BoosterManager::GetActiveBooster(booster->GetBoosterItemDefinition().boosterType))
    BoosterManager::DisableBooster(*running);
  UseBooster();
}

void QevConsumableStorehouseSlotBase::SellConsumible() {
  const auto& consumables = QevConsumableItemManager::Instance();
  // The slot may be gone by the time the checkout calls back, so the lambda holds a Ref and tests
  // it. The slot leaves only if the sale went through.
  Checkout::Press(consumables.OfferSale(Item), [self = Ref(this), &consumables] {
    if (self && consumables.Sell(self->Item)) self->Leave(OnConsumableSold);
  });
}
void QevConsumableStorehouseSlotBase::RecoverConsumible() {
  const auto& consumables = QevConsumableItemManager::Instance();
  Checkout::Press(consumables.OfferRecovery(Item), [self = Ref(this), &consumables] {
    if (self && consumables.Recover(self->Item)) self->Leave(OnConsumableRecovered);
  });
}

// The slot is hidden before the event is raised, so listeners find it already inactive; its Item
// is still set for them to read.
void QevConsumableStorehouseSlotBase::Leave(Event<QevConsumableStorehouseSlotBase&>& told) {
  object->SetActive(false);
  told(*this);
}
