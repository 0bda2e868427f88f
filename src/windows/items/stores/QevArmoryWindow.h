#pragma once
#include "engine/ui/button.h"
#include "windows/items/stores/QevItemSlotBase.h"
#include "windows/items/stores/StoreWindow.h"

// An item in the armory: to be sold for gold and had back, unless the player keeps it safe.
class QevSlotArmory : public QevItemSlotBase {
 public:
  static Event<> OnTraded;
  DESCRIBED_CLASS(QevSlotArmory)
  void Initialize(ItemPtr item, bool isRecover);

 protected:
  void OnCreate() override;

 private:
  void HandleOnClickSell(Object&);
  bool isRecover_ = false;
  Ref<Button> sell;
  Ref<Rect> locked;
};

// The player's equipment, the best first.
class QevArmoryWindow : public StoreWindow {
 public:
  static Event<> OnArmoryOpen;
  DESCRIBED_CLASS(QevArmoryWindow)
  using StoreWindow::Open;
  void Open(int category) override;
  void Close(bool withAnimation) override;

 protected:
  void OnCreate() override;
  int LoadItems(StoreShelf::Tab tab) override;
  void ShowItem(QevSlotUI& slot, int index, bool isRecovery) override;
  int CountStored() const override;
  int CountOverflow() const override;
  int CountPlacesTaken() const override { return CountStored() + CountOverflow(); }
  int CountSold() const override;
  void ForgetSold() override;

 private:
  StoreShelf::Equipment items_;
};
