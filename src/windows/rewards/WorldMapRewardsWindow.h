#pragma once
#include "windows/common/QevWindow.h"
#include "windows/rewards/ChestRewardsWindow.h"

// The cards of a bundle without a chest, for the map and the shop.
class WorldMapRewardsWindow : public QevWindow {
 public:
  DESCRIBED_CLASS(WorldMapRewardsWindow)
  WorldMapRewardsWindow();
  void Open(ChestRewardsWindow::Bundle rewards);
  void Close(bool withAnimation) override;

 protected:
  void OnCreate() override;

 private:
  void OnPanelClosed();
  Ref<ChestRewardsWindow> chestRewardsWindowInstance;
};
