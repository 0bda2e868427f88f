/*
 * Shows the player's equipment as a store whose rows sell an item or buy a sold one back.
 * StoreWindow asks for the items of a tab through LoadItems and then has them drawn one by one
 * through ShowItem, from the list kept in items_. A row trades through ArmoryTrade and raises the
 * static OnTraded when that succeeds, which brings the window to AfterTrade.
 */
#include "windows/items/stores/QevArmoryWindow.h"

#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "rules/items/ArmoryTrade.h"
#include "windows/common/prices/Checkout.h"
#include "windows/common/prices/ResourceFollower.h"
#include "windows/rewards/ApplyRewardsErrorsWindow.h"

Event<> QevSlotArmory::OnTraded;
Event<> QevArmoryWindow::OnArmoryOpen;

DESCRIBE(QevSlotArmory) {
  type.Base<QevItemSlotBase>();
  FIELDS(sell, locked);
}
DESCRIBE(QevArmoryWindow) { type.Base<StoreWindow>(); }

void QevSlotArmory::OnCreate() {
  QevItemSlotBase::OnCreate();
  sell->object->Get<VeltrinButton>()->OnClickEvent.Add(this, &QevSlotArmory::HandleOnClickSell);
}

void QevSlotArmory::Initialize(ItemPtr item, bool isRecover) {
  isRecover_ = isRecover;
  if (Item && Item != item) sell->object->Get<VeltrinButton>()->TakeNext();
  QevItemSlotBase::Initialize(std::move(item));
  // Without a definition the base has hidden the whole row, so its parts need no update.
  if (!GetItemInfo()) return;
  locked->object->SetActive(Item->locked);
  sell->object->SetActive(ArmoryTrade::CanSell(Item));
  sell->label = Words::Key(isRecover ? "RECOVER" : "SELL");
  sell->Get<PriceTag>()->Show({{ResourceTypes::GOLD, ArmoryTrade::GetPrice(Item)}}, isRecover);
}

void QevSlotArmory::HandleOnClickSell(Object&) {
  Offer offer = isRecover_ ? ArmoryTrade::OfferRecovery(Item) : ArmoryTrade::OfferSale(Item);
  // A refusal carried by the offer itself goes on to Checkout. One that WhyNot alone finds is put
  // to the player as a question first.
  if (Refusal noRoom = offer.WhyNot(); noRoom && !offer.refusal)
    return QevWindow::Of<ApplyRewardsErrorsWindow>().Open(noRoom, [item = Item](bool yes) {
      if (yes && ArmoryTrade::Sell(item, true)) OnTraded.Raise();
    });
  // Item and direction are captured by value: the answer may come after this row has been given
  // another item. Nobody hears of a trade that failed.
  Checkout::Press(offer, [item = Item, recovers = isRecover_] {
    if (recovers ? ArmoryTrade::Recover(item) : ArmoryTrade::Sell(item)) OnTraded.Raise();
  });
}

void QevArmoryWindow::OnCreate() {
  StoreWindow::OnCreate();
  QevSlotArmory::OnTraded.Add(this, &QevArmoryWindow::AfterTrade);
}

void QevArmoryWindow::Open(int category) {
  StoreWindow::Open(category);
  // A spectator looks at somebody else's game, so the marks of the player's own new items must
  // stay.
  if (!CurrentGame::isSpectator) QevEquipableItemManager::Instance().volatileItems.clear();  // the player sees them now
  OnArmoryOpen.Raise();
}

// It is heard however it closes.
void QevArmoryWindow::Close(bool) { StoreWindow::Close(true); }

int QevArmoryWindow::LoadItems(StoreShelf::Tab tab) {
  items_ = StoreShelf::GetEquipment(tab);
  return int(items_.size());
}
void QevArmoryWindow::ShowItem(QevSlotUI& slot, int index, bool isRecovery) {
  // The index counts within the list of the last LoadItems, and the cast relies on this store's
  // rows being QevSlotArmory.
  static_cast<QevSlotArmory&>(slot).Initialize(items_[size_t(index)], isRecovery);
}
int QevArmoryWindow::CountStored() const { return int(CurrentGame::ShownGame()->armory.GetAllItems(false).size()); }
int QevArmoryWindow::CountOverflow() const {
  return int(CurrentGame::ShownGame()->armory.GetAllOverflowItems().size());
}
int QevArmoryWindow::CountSold() const { return int(CurrentGame::ShownGame()->armory.GetAllRecoverItems().size()); }
void QevArmoryWindow::ForgetSold() { CurrentGame::ShownGame()->ClearArmoryRecoverItems(); }
