#pragma once
#include "engine/ui/text.h"
#include "windows/common/QevWindow.h"
#include "windows/rewards/ChestRewardsWindow.h"
#include "windows/rewards/RewardsWindowLoadAndRenderChestHelper.h"

// The city has a new level: a medal with its number, then a chest with what it brings. The presents wait in the saved
// game from the start, whatever happens to the window.
class CityLevelUpWindow : public QevWindow {
 public:
  Event<> OnLevelUpFinish;
  AssetRef<SoundClip> cityLevelUpJingle, punchClip;
  DESCRIBED_CLASS(CityLevelUpWindow)
  CityLevelUpWindow();
  using QevWindow::Open;
  void Open(int level);  // counted from 0
  void OpenFromStack() override;
  void Close(bool withAnimation) override;

 protected:
  void OnCreate() override;
  void OnResize() override;

 private:
  void Celebrate();
  void ShowChest();
  void ResetTweenedElements();
  void AreaToClickAndOpenChest_OnClickEvent(Object&);
  void HandleOnChestOpened(ChestController&);
  void HandleChestRewardsWindowClosed();

  Ref<Rect> medalAndTitle, medal, medalAnchor, yellowRays, glowParticle;
  Ref<Text> title, levelText, touchToClaim;
  Ref<Text> nextStep;  // what the city's level is good for
  Ref<VeltrinButton> areaToClickAndOpenChest;
  Ref<RewardsWindowLoadAndRenderChestHelper> loadChesthelper;
  Ref<ChestRewardsWindow> chestRewardsWindowInstance;
  Ref<ChestController> chestRewardInstance;
  ChestRewardsWindow::Bundle rewards_;
  std::optional<Timeline> mySequence;
  int level = 0;
};
