#pragma once
#include "windows/common/QevWindow.h"
#include "windows/rewards/ChestRewardsWindow.h"
#include "windows/rewards/RewardsWindowLoadAndRenderChestHelper.h"

// A bundle of rewards as a closed chest: a tap opens it, and all its cards are
// there.
class PendingRewardsWindow : public QevWindow {
 public:
  using Bundle = ChestRewardsWindow::Bundle;
  DESCRIBED_CLASS(PendingRewardsWindow)
  PendingRewardsWindow();
  virtual void Open(Bundle rewards);
  void OpenFromStack() override;
  void Close(bool withAnimation) override;

 protected:
  void OnCreate() override;

 private:
  void OnTap(Object&);
  void OnChestOpened(ChestController&) { ShowAll(); }
  void ShowAll();
  void OnPanelClosed();

  Ref<Rect> touchToOpenMsg, allRewards;
  Ref<VeltrinButton> areaToClickAndOpenChest;
  Ref<RewardsWindowLoadAndRenderChestHelper> chestLoaderHelper;
  Ref<ChestRewardsWindow> chestRewardsWindowInstance;
  Ref<ChestController> chestControllerInstance;
  Bundle rewardsRegistry;
};

// The same for presents, with the words of whoever sends it.
class PendingGiftRewardsWindow : public PendingRewardsWindow {
 public:
  DESCRIBED_CLASS(PendingGiftRewardsWindow)
  void Open(Bundle rewards) override;

 private:
  Ref<Rect> letter;
  Ref<Text> giftMsg;
};
