#pragma once
#include "rules/city/QuickFinish.h"
#include "windows/common/QevWindow.h"
#include "windows/common/prices/QevBuyHardButton.h"
#include "windows/common/prices/QevResourceIconPair.h"

// Offers what the player lacks for hard coins: missing resources, and the end of work that is in the way. What is paid
// for is granted whole, so that the one who asked can then take its full price. The price stands as long as the window
// is open, and is counted anew when work that was in the way ends.
class QevBuyHardWindow : public QevWindow {
 public:
  using CostList = ResourceFollower::CostList;
  using BuyCallback = std::function<void(bool paid)>;
  using TaskList = HardCost::TaskList;
  static QevBuyHardWindow& Instance() { return Of<QevBuyHardWindow>(); }
  Event<bool> OnYesNoEvent;  // paid or not; each listener hears of one closing
  DESCRIBED_CLASS(QevBuyHardWindow)
  QevBuyHardWindow();

  // Differences, as GetResourcesDiff gives them: what is missing stands below 0. The answer comes exactly once, now
  // when nothing is missing and nothing in the way. The message is a key, or a text in the player's language.
  void Open(const std::string& messageKey, BuyCallback buyCallback, TaskList activeTasks, CostList differences);
  // The same for one resource; it stays open while the player is in the store.
  void Open(const std::string& messageKey, BuyCallback buyCallback, QevResourcesCollection difference);
  using QevWindow::Open;
  void Close(bool withAnimation) override;
  int TotalHardCost() const { return hardButton->TotalHardCost(); }

 protected:
  void OnCreate() override;
  Ref<Text> messageTxt;
  Ref<QevBuyHardButton> hardButton;
  Ref<QevResourceIconPair> referenceIconQuantityPair;

 private:
  void Refuse(ResourceTypes type, const BuyCallback& callback);  // what hard coins can't buy
  void ShowLines();
  void BuyCallbackWrapper(const Offer& price);
  void OnStoreOpened();
  void TellListeners(bool isPaid);
  void HandleOnTaskComplete(Veltrin::TaskManaging::Task& task);

  BuyCallback buyCallback;
  std::string messageKey;
  CostList neededResources;
  TaskList activeTasks;
  std::vector<Ref<QevResourceIconPair>> createdPairs;
  bool paid = false;
  bool staysBehindStore = false;
};
