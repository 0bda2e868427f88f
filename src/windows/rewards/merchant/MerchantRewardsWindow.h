#pragma once
#include "windows/common/QevWindow.h"
#include "windows/rewards/ChestRewardsWindow.h"
#include "windows/rewards/RewardsWindowLoadAndRenderChestHelper.h"

// A bought chest: a tap opens it, and each further one puts a card away and has the chest throw out the next. When it
// is empty, all cards are there at once to be taken.
class MerchantRewardsWindow : public QevWindow {
 public:
  using Bundle = ChestRewardsWindow::Bundle;
  DESCRIBED_CLASS(MerchantRewardsWindow)
  MerchantRewardsWindow();
  void Open(Bundle rewards, const std::string& chestPath);
  void OpenFromStack() override;
  void Close(bool withAnimation) override;

 protected:
  void OnCreate() override;
  void OnFrame() override;

 private:
  void OnTap(Object&) { HandleTap(); }
  void HandleTap();
  void OnChestOpened(ChestController&);
  void OnChestShake(ChestController&) { ShowNext(); }
  void OnPanelClosed();
  void ShowNext();
  void PutAway();
  void ShowAll();
  void ShowHint();
  void HideHint();
  void ShowHintLater();
  void SetQuantityText(int count, bool animated);
  void ToggleQuantityText(bool shown) { rewardsLeftBadge->object->SetActive(shown); }

  Ref<Rect> rewardsLeftBadge, allRewards;
  Ref<Text> touchToOpenMsg, rewardsLeftLabel;
  Ref<VeltrinButton> areaToClickAndOpenChest;
  Ref<RewardsWindowLoadAndRenderChestHelper> chestLoaderHelper;
  Ref<ChestRewardsWindow> chestRewardsWindowInstance;
  Ref<ChestController> chestControllerInstance;
  Bundle rewardsRegistry;
  RoutineHandle hint_;
  Tween quantityCardTween;
  bool waitingShake = false;             // a card was put away, and the next has not come yet
  bool skipNextReward = false;           // the player is in a hurry
  bool chestRewardWindowIsOpen = false;  // all cards are shown, or are about to be
};
