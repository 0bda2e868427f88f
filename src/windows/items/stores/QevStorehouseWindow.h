#pragma once
#include "windows/items/stores/StoreWindow.h"
#include "windows/rewards/consumables/QevConsumableSlotBase.h"

// Potions, manuals, stories and feasts: what is not used is sold for hard coins, and feasts begin here.
class QevStorehouseWindow : public StoreWindow {
 public:
  static Event<> OnStorehouseWindowOpen;
  DESCRIBED_CLASS(QevStorehouseWindow)
  using StoreWindow::Open;
  void Open(int category) override;

 protected:
  void OnCreate() override;
  void LoadGrid(int category) override;
  int LoadItems(StoreShelf::Tab tab) override;
  void ShowItem(QevSlotUI& slot, int index, bool isRecovery) override;
  int CountStored() const override;
  int CountOverflow() const override;
  int CountSold() const override;
  void ForgetSold() override;

 private:
  void HandleTrade(QevConsumableStorehouseSlotBase&);
  void HandleRecovered(QevConsumableStorehouseSlotBase&);
  void ShowItemInfo(const std::shared_ptr<ConsumableItemData>& item);
  void OpenConflictWindow(const ConsumableBoosterPrefab& booster);
  void HandleConflictWindowClosed(bool isBoosterUse);
  StoreShelf::Supplies items_;
  Ref<Text> whereFrom;  // told while there is nothing
};
