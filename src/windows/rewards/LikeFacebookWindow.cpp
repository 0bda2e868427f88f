#include "windows/rewards/LikeFacebookWindow.h"

#include "data/player/CurrentGame.h"
#include "engine/ui/text.h"
#include "windows/rewards/FacebookLikeButton.h"

DESCRIBE(LikeFacebookWindow) {
  type.Base<QevWindow>();
  FIELDS(facebookLikeButton, hardcoinsRewardLabel, noBtn);
}

Invitation LikeFacebookWindow::Asked() {
  UserLocalData& device = *CurrentGame::userSaveGame;
  return {device.facebookLike, device.timesFacebookLikeHasBeenShowed, device.lastTimeFacebookWindowWasShowed};
}

bool LikeFacebookWindow::CanShow() {
  Invitation asked = Asked();
  auto days = asked.DaysSince();
  return days && *days >= (asked.timesShown == 0 ? DAYS_BETWEEN_OPENS_FIRST_TIME : DAYS_BETWEEN_OPENS);
}

bool LikeFacebookWindow::OpenAutomaticallyIfNeeded() {
  if (!CanShow()) return false;
  QevWindow::Of<LikeFacebookWindow>().Open();
  return true;
}

void LikeFacebookWindow::Open() {
  Asked().Register();
  hardcoinsRewardLabel->text = "+" + std::to_string(facebookLikeButton->GetHardcoinsReward());
  QevWindow::Open();
}

void LikeFacebookWindow::OnCreate() {
  QevWindow::OnCreate();
  facebookLikeButton->OnLiked.Add(this, [this] { Close(true); });
  noBtn->OnClickEvent.Add(this, [this](Object&) { Close(true); });
}
