/*
 * Leads the player from a closed chest to the cards of a waiting bundle. Open loads the chest and
 * waits for a tap, OnTap opens it, and ShowAll swaps it for the panel with the cards. When that
 * panel closes, the window closes with it.
 */
#include "windows/rewards/PendingRewardsWindow.h"

#include "rules/analytics/EventTracker.h"
#include "rules/city/CityManager.h"

DESCRIBE(PendingRewardsWindow) {
  type.Base<QevWindow>();
  FIELDS(touchToOpenMsg, allRewards, areaToClickAndOpenChest, chestLoaderHelper, chestRewardsWindowInstance);
}
DESCRIBE(PendingGiftRewardsWindow) {
  type.Base<PendingRewardsWindow>();
  FIELDS(letter, giftMsg);
}

PendingRewardsWindow::PendingRewardsWindow() {
  closeIfBackgroundIsClicked = false;
  m_lowFrameRate = false;
}

void PendingRewardsWindow::OnCreate() {
  QevWindow::OnCreate();
  areaToClickAndOpenChest->OnClickEvent.Add(this, &PendingRewardsWindow::OnTap);
  chestRewardsWindowInstance->OnClose.Add(this, &PendingRewardsWindow::OnPanelClosed);
}

void PendingRewardsWindow::Open(Bundle rewards) {
  // Must come before this window opens, or it would be closed along with the others.
  CloseAll();
  if (CityManager* city = CityManager::Instance) city->selection.EndSelection();
  QevWindow::Open();
  rewardsRegistry = std::move(rewards);
  ChestController& chest = chestLoaderHelper->Initialize(rewardsRegistry->chestPath);
  chest.openAutomatically = false;
  chest.OnChestOpened.Add(this, &PendingRewardsWindow::OnChestOpened);
  chestControllerInstance = chest;
  chestLoaderHelper->ChestImage().alpha = 1;
  // ShowAll leaves these the other way round, so they are set again at each opening.
  allRewards->object->SetActive(false);
  touchToOpenMsg->object->SetActive(true);
  areaToClickAndOpenChest->object->SetActive(true);
  // The exchange marks the bundle as viewed, so opening it again doesn't report it twice. One that
  // isn't to be reported is left unmarked.
  if (rewardsRegistry->sendAnalitycs && !std::exchange(rewardsRegistry->isViewed, true))
    EventTracker::InAppReceived(rewardsRegistry->analitycsId);
}

void PendingRewardsWindow::OnTap(Object&) {
  if (chestControllerInstance) chestControllerInstance->Open();
}

// The shop, where he went meanwhile, has shown a chest of its own in place of this one.
void PendingRewardsWindow::OpenFromStack() {
  QevWindow::OpenFromStack();
  // An active tap area means that the cards have not been shown yet. With the chest gone a tap
  // would do nothing, so the cards come straight away.
  if (!chestControllerInstance && areaToClickAndOpenChest->object->IsActiveSelf()) ShowAll();
}

void PendingRewardsWindow::ShowAll() {
  touchToOpenMsg->object->SetActive(false);
  areaToClickAndOpenChest->object->SetActive(false);
  chestLoaderHelper->ChestImage().alpha = 0;
  allRewards->object->SetActive(true);
  // No delay and quick: the cards show their faces without turning over.
  chestRewardsWindowInstance->OpenAndShowAll(rewardsRegistry, GetType().name, 0, true);
}

void PendingRewardsWindow::OnPanelClosed() {
  // Close closes the panel too, whose OnClose leads back here; the check keeps that from closing
  // the window a second time.
  if (IsOpened()) Close(true);
}

void PendingRewardsWindow::Close(bool withAnimation) {
  QevWindow::Close(withAnimation);
  chestRewardsWindowInstance->Close();
  chestLoaderHelper->Close();
}

void PendingGiftRewardsWindow::Open(Bundle rewards) {
  // The message is read before the bundle is moved on below. An empty one hides the letter.
  giftMsg->text = rewards->msg;
  letter->object->SetActive(!rewards->msg.empty());
  PendingRewardsWindow::Open(std::move(rewards));
}
