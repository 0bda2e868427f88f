/*
 * Hosts a ChestRewardsWindow panel that shows all cards of a bundle at once. Closing works both
 * ways: the window closes its panel, and the panel's OnClose closes the window.
 */
#include "windows/rewards/WorldMapRewardsWindow.h"

DESCRIBE(WorldMapRewardsWindow) {
  type.Base<QevWindow>();
  FIELDS(chestRewardsWindowInstance);
}

WorldMapRewardsWindow::WorldMapRewardsWindow() {
  closeIfBackgroundIsClicked = false;
  m_lowFrameRate = false;
}

void WorldMapRewardsWindow::OnCreate() {
  QevWindow::OnCreate();
  chestRewardsWindowInstance->OnClose.Add(this, &WorldMapRewardsWindow::OnPanelClosed);
}

void WorldMapRewardsWindow::Open(ChestRewardsWindow::Bundle rewards) {
  // The other windows are closed before this one opens, so that CloseAll doesn't take it along.
  CloseAll();
  QevWindow::Open();
  chestRewardsWindowInstance->OpenAndShowAll(std::move(rewards), GetType().name, 0.4f, false);
}

void WorldMapRewardsWindow::OnPanelClosed() {
  // Close also closes the panel, which can lead back here through OnClose; the test keeps a window
  // that is already closed from closing again.
  if (IsOpened()) Close(true);
}

void WorldMapRewardsWindow::Close(bool withAnimation) {
  QevWindow::Close(withAnimation);
  chestRewardsWindowInstance->Close();
}
