/*
 * Plays the opening of a chest whose rewards are already decided. The first tap opens the chest,
 * and OnChestOpened() has the panel deal the first card. After that a tap puts the card away and
 * shakes the chest, and the shake's event calls ShowNext(). When no card is left, ShowAll() fades
 * the chest out and shows all cards together; closing that panel closes the window. The flags
 * waitingShake, skipNextReward and chestRewardWindowIsOpen tell HandleTap() which step it is in.
 */
#include "windows/rewards/merchant/MerchantRewardsWindow.h"

#include "engine/input/input.h"
#include "engine/ui/motion.h"
#include "rules/city/CityManager.h"

DESCRIBE(MerchantRewardsWindow) {
  type.Base<QevWindow>();
  FIELDS(touchToOpenMsg, rewardsLeftBadge, allRewards, rewardsLeftLabel, areaToClickAndOpenChest, chestLoaderHelper,
         chestRewardsWindowInstance);
}

namespace {
constexpr float HURRIED = 10;  // speed of a chest that is tapped again
}

MerchantRewardsWindow::MerchantRewardsWindow() {
  closeIfBackgroundIsClicked = false;
  m_lowFrameRate = false;
}

void MerchantRewardsWindow::OnCreate() {
  QevWindow::OnCreate();
  areaToClickAndOpenChest->OnClickEvent.Add(this, &MerchantRewardsWindow::OnTap);
  chestRewardsWindowInstance->OnClose.Add(this, &MerchantRewardsWindow::OnPanelClosed);
}

// The space bar, held, opens it all without a pause.
void MerchantRewardsWindow::OnFrame() {
  // Two taps a frame: with a card at rest and more to come, the first puts it away and the second
  // hurries the shake. The next frame's first tap then needn't wait for the shake.
  for (int tap = 0; tap < 2; ++tap)
    if (Input::Get().IsHeld(GetClock(), Key::Space)) HandleTap();
}

void MerchantRewardsWindow::Open(Bundle rewards, const std::string& chestPath) {
  // Must come before QevWindow::Open(), or this window would be closed with the rest.
  CloseAll();
  if (CityManager* city = CityManager::Instance) city->selection.EndSelection();
  QevWindow::Open();
  rewardsRegistry = std::move(rewards);
  // The window is used again for later chests, so nothing may remain of the last run.
  waitingShake = skipNextReward = chestRewardWindowIsOpen = false;
  ChestController& chest = chestLoaderHelper->Initialize(chestPath);
  // ShowAll() faded the picture to 0 for the chest before.
  chestLoaderHelper->ChestImage().alpha = 1;
  chest.openAutomatically = false;
  chest.OnChestOpened.Add(this, &MerchantRewardsWindow::OnChestOpened);
  chest.OnChestShake.Add(this, &MerchantRewardsWindow::OnChestShake);
  chestControllerInstance = chest;
  areaToClickAndOpenChest->object->SetActive(true);
  allRewards->object->SetActive(false);
  // Comes after the controller is set, because the hint's words depend on whether the chest is
  // open.
  ShowHint();
  ToggleQuantityText(true);
  SetQuantityText(rewardsRegistry->GetTotalNumberOfRewards(false), false);
}

// The shop, where he went meanwhile, has shown a chest of its own in place of this one.
void MerchantRewardsWindow::OpenFromStack() {
  QevWindow::OpenFromStack();
  if (!chestControllerInstance && !chestRewardWindowIsOpen) ShowAll();
}

// The order of the tests matters. A chest that is opening ignores taps, a special animation can't
// be cut short, and another one is finished at once. While a shake is awaited, the first tap
// speeds it up and the second calls the next card without it. Only with none of these going on is
// a card put away.
void MerchantRewardsWindow::HandleTap() {
  if (!chestControllerInstance || chestControllerInstance->IsOpening()) return;
  if (!chestControllerInstance->IsAlreadyOpen()) {
    chestControllerInstance->Open();
    return HideHint();
  }
  ChestRewardsWindow& panel = *chestRewardsWindowInstance;
  if (panel.PlayingAnimationIsSpecial()) return;
  if (panel.IsAnimationStillPlaying()) return panel.FinishCurrentAnimation();
  if (waitingShake) {
    if (skipNextReward) return ShowNext();
    chestControllerInstance->Animator()->SetFloat("ShakeSpeed", HURRIED);
    skipNextReward = true;
    return;
  }
  if (chestRewardWindowIsOpen) return;
  HideHint();
  if (panel.GetRewardsLeftToOpen(false) == 0)
    ShowAll();
  else
    PutAway();
}

void MerchantRewardsWindow::PutAway() {
  chestRewardsWindowInstance->HideLastReward();
  chestControllerInstance->Shake();
  waitingShake = true;
}

void MerchantRewardsWindow::OnChestOpened(ChestController&) {
  chestRewardsWindowInstance->OpenOneByOne(rewardsRegistry, GetType().name);
  SetQuantityText(chestRewardsWindowInstance->GetRewardsLeftToOpen(true), true);
  ShowHintLater();
}

void MerchantRewardsWindow::ShowNext() {
  waitingShake = false;
  // Undoes the speed that a hurried tap may have set, so the next shake starts at its usual pace.
  chestControllerInstance->Animator()->SetFloat("ShakeSpeed", 1);
  hint_.Stop();
  ChestRewardsWindow& panel = *chestRewardsWindowInstance;
  if (panel.GetRewardsLeftToOpen(false) == 0) return;
  panel.ShowNextReward();
  ShowHintLater();
  SetQuantityText(panel.GetRewardsLeftToOpen(true), true);
  // The hurry counts for one card only: exchange() clears the flag as it reads it.
  if (std::exchange(skipNextReward, false) && !panel.PlayingAnimationIsSpecial()) panel.FinishCurrentAnimation();
}

// The chest makes room for its treasures.
void MerchantRewardsWindow::ShowAll() {
  // Set before the fade, not after it: the cards come only after 0.3 + 0.35 = 0.65 seconds, and a
  // held space bar must not start this again meanwhile.
  chestRewardWindowIsOpen = true;
  chestRewardsWindowInstance->ClearAllRewards();
  areaToClickAndOpenChest->object->SetActive(false);
  ToggleQuantityText(false);
  hint_.Stop();
  Motion::Fade(chestLoaderHelper->ChestImage(), 0, 0.35f).Delay(0.3f).OnComplete([this] {
    allRewards->object->SetActive(true);
    chestRewardsWindowInstance->OpenAndShowAll(rewardsRegistry, GetType().name, 0.4f, true);
  });
}

void MerchantRewardsWindow::ShowHint() {
  // The fade below keeps looping, so an earlier one is stopped first, or two would drive the same
  // alpha.
  Tweens::Kill(*touchToOpenMsg);
  bool isOpen = chestControllerInstance && chestControllerInstance->IsAlreadyOpen();
  touchToOpenMsg->text = Words::Key(isOpen ? "TAP_TO_GO_ON" : "TOUCH_TO_OPEN");
  touchToOpenMsg->object->SetActive(true);
  touchToOpenMsg->alpha = 1;
  Motion::Fade(*touchToOpenMsg, 0.4f, 1).Loops(-1, true);
}
void MerchantRewardsWindow::HideHint() {
  hint_.Stop();
  touchToOpenMsg->object->SetActive(false);
}
void MerchantRewardsWindow::ShowHintLater() {
  const ChestRewardsWindow& panel = *chestRewardsWindowInstance;
  hint_.Stop();
  // Waits until the card has appeared and moved, and half a second more. A tap that calls
  // HideHint() before then cancels it.
  hint_ = After(panel.quickAppearTime + panel.oneByOneMoveTime + 0.5f, [this] { ShowHint(); });
}

void MerchantRewardsWindow::SetQuantityText(int count, bool animated) {
  // Completing the old tween writes its number now. Left running, it could write "x4" over a newer
  // "x3".
  if (quantityCardTween.IsActive()) quantityCardTween.Complete();
  if (count == 0) return ToggleQuantityText(false);
  auto write = [this, count] { rewardsLeftLabel->text = "x" + std::to_string(count); };
  if (!animated) return write();
  // The badge shrinks to 0.75 and grows back, 0.1 seconds each way, and the number changes at its
  // smallest. It is written again at the end, so that a tween completed early has the right number
  // too.
  quantityCardTween = Tweens::Scale(*rewardsLeftBadge->object, vec3(0.75f, 0.75f, 1), 0.1f)
                          .Loops(2, true)
                          .OnLoop(write)
                          .OnComplete(write);
}

void MerchantRewardsWindow::OnPanelClosed() {
  // Close() closes the panel as well, whose event leads back here; the test keeps that from
  // closing the window twice.
  if (IsOpened()) Close(true);
}

void MerchantRewardsWindow::Close(bool withAnimation) {
  HideHint();
  // Stops a fade still running from ShowAll(), which would otherwise bring up the cards after the
  // window has closed.
  Tweens::Kill(chestLoaderHelper->ChestImage());
  QevWindow::Close(withAnimation);
  chestRewardsWindowInstance->Close();
  chestLoaderHelper->Close();
}
