#pragma once
#include "engine/ui/rows.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/text.h"
#include "windows/city/BuildingActions.h"
#include "windows/common/QevGridWindow.h"
#include "windows/common/QevSlotUI.h"
#include "windows/items/stores/StoreShelf.h"

class Image;

// A place without an item: free, or opened by a later level of the building.
class QevEmptySlot : public QevSlotUI {
 public:
  std::string holds;  // the icon of what belongs there
  DESCRIBED_CLASS(QevEmptySlot)
  void Initialize(int opensAtLevel);  // 0: it is open

 private:
  Ref<Image> lock, hint;
  Ref<Text> message;
};

// One place of a shelf, with an item or without.
class StorePlace : public Component {
 public:
  float height = 0;  // with an item
  float trade = 0;   // how high the buttons of an item are, which nobody sees in another player's city
  DESCRIBED_CLASS(StorePlace)
  QevSlotUI& Fill();
  void ShowEmpty(int opensAtLevel);

 private:
  Ref<QevSlotUI> filled;
  Ref<QevEmptySlot> empty;
};

// The window of a building that keeps items. What was sold can be had back on a second tab until the window closes.
class StoreWindow : public QevGridWindow, public OpensForBuilding {
 public:
  DESCRIBED_CLASS(StoreWindow)
  using QevGridWindow::Open;
  void OpenFor(Building& building) override;
  void Open(int category) override;
  void Close(bool withAnimation) override;
  void RefreshCapacityText();

 protected:
  void LoadGrid(int category) override;
  void CleanGrid() override {}  // places keep their objects
  void AfterTrade();
  // The items of a tab, by number.
  virtual int LoadItems(StoreShelf::Tab tab) = 0;
  virtual void ShowItem(QevSlotUI& slot, int index, bool isRecovery) = 0;
  virtual int CountStored() const = 0;
  virtual int CountPlacesTaken() const { return CountStored(); }  // what overflows takes none
  virtual int CountOverflow() const = 0;
  virtual int CountSold() const = 0;
  virtual void ForgetSold() = 0;
  RowList<StorePlace> slots;

 private:
  Ref<ItemStore> store_;
  Ref<Text> capacity, storeLevel;
};
