/*
 * Fills the general store window with consumables. StoreWindow decides which tab is shown and how
 * many places it has, and asks this class for the items and the counts, which come from the
 * inventory of the shown game. LoadItems has to run before ShowItem, because it fills items_,
 * which ShowItem reads by index. Sales, recoveries, questions about boosters and requests for
 * details arrive as static events of the slots, and the answer of the conflict window goes back to
 * the selected slot.
 */
#include "windows/items/stores/QevStorehouseWindow.h"

#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "rules/items/consumables/QevConsumableItemManager.h"
#include "windows/items/stores/QevItemWindow.h"
#include "windows/items/stores/QevStorehouseConflictWindow.h"

Event<> QevStorehouseWindow::OnStorehouseWindowOpen;

DESCRIBE(QevStorehouseWindow) {
  type.Base<StoreWindow>();
  FIELDS(whereFrom);
}

void QevStorehouseWindow::OnCreate() {
  StoreWindow::OnCreate();
  QevConsumableStorehouseSlotBase::OnConsumableSold.Add(this, &QevStorehouseWindow::HandleTrade);
  QevConsumableStorehouseSlotBase::OnConsumableRecovered.Add(this, &QevStorehouseWindow::HandleRecovered);
  QevConsumableStorehouseSlotBase::OnBoosterConflictSelected.Add(this, &QevStorehouseWindow::OpenConflictWindow);
  QevConsumableStorehouseSlotBase::OnInfo.Add(this, &QevStorehouseWindow::ShowItemInfo);
  QevStorehouseConflictWindow::OnConflictWindowClosed.Add(this, &QevStorehouseWindow::HandleConflictWindowClosed);
}

void QevStorehouseWindow::Open(int category) {
  StoreWindow::Open(category);
  OnStorehouseWindowOpen.Raise();
}

void QevStorehouseWindow::LoadGrid(int category) {
  StoreWindow::LoadGrid(category);
  // Both tabs count here, so an empty tab does not bring up the text while the other still holds
  // something.
  whereFrom->object->SetActive(CountStored() + CountOverflow() + CountSold() == 0);
}
int QevStorehouseWindow::LoadItems(StoreShelf::Tab tab) {
  items_ = StoreShelf::GetSupplies(tab);
  return int(items_.size());
}
void QevStorehouseWindow::ShowItem(QevSlotUI& slot, int index, bool isRecovery) {
  static_cast<QevConsumableStorehouseSlotBase&>(slot).Initialize(items_[size_t(index)], isRecovery);
}
int QevStorehouseWindow::CountStored() const {
  return int(CurrentGame::ShownGame()->inventoryConsumable.GetAllItems(false).size());
}
int QevStorehouseWindow::CountOverflow() const {
  return int(CurrentGame::ShownGame()->inventoryConsumable.GetAllOverflowItems().size());
}
int QevStorehouseWindow::CountSold() const {
  return int(CurrentGame::ShownGame()->inventoryConsumable.GetAllRecoverItems().size());
}
void QevStorehouseWindow::ForgetSold() { CurrentGame::ShownGame()->ClearConsumableRecoverItems(); }

void QevStorehouseWindow::HandleTrade(QevConsumableStorehouseSlotBase&) { AfterTrade(); }
// AfterTrade may switch the tab or reload it; the lists then go back to their start, but only if
// the window is still open.
void QevStorehouseWindow::HandleRecovered(QevConsumableStorehouseSlotBase&) {
  AfterTrade();
  if (IsOpened()) ShowListsFromStart();
}

void QevStorehouseWindow::ShowItemInfo(const std::shared_ptr<ConsumableItemData>& item) {
  if (IsOpened() && item) QevWindow::Of<QevItemWindow>().Open(item);
}
void QevStorehouseWindow::OpenConflictWindow(const ConsumableBoosterPrefab& booster) {
  if (!IsOpened()) return;
  auto& question = QevWindow::Of<QevStorehouseConflictWindow>();
  question.SetParentWindow(this);
  question.Open(booster);
}
void QevStorehouseWindow::HandleConflictWindowClosed(bool isBoosterUse) {
  // The slots are gathered as Refs before any of them is told the answer, and each Ref is tested
  // again in the loop, so an answer that changes the slots on the way does not disturb the walk.
  std::vector<Ref<QevConsumableStorehouseSlotBase>> all;
  for (auto* slot : object->GetAllInChildren<QevConsumableStorehouseSlotBase>(true)) all.emplace_back(*slot);
  for (auto& slot : all)
    if (slot && slot->IsSelected) slot->CheckIfItemIsSelected(isBoosterUse);
}
