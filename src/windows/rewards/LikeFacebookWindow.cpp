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

bool LikeFacebookWindow::OpenAutomaticallyIfNeeded() {
  if (!Asked().IsDue(1, 7, true)) return false;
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
