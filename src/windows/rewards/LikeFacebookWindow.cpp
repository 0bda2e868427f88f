/*
 * Invites the player to the page until the present for it has been given. The window only counts
 * its showings and names the reward; the button inside it makes the gift and opens the link.
 */
#include "windows/rewards/LikeFacebookWindow.h"

#include "data/player/CurrentGame.h"
#include "engine/ui/text.h"
#include "rules/rewards/gifts/PresentsForOnce.h"
#include "windows/rewards/FacebookLikeButton.h"

DESCRIBE(LikeFacebookWindow) {
  type.Base<QevWindow>();
  FIELDS(facebookLikeButton, hardcoinsRewardLabel, rewardMsgLabel, noBtn);
}

Invitation LikeFacebookWindow::Asked() {
  UserLocalData& device = *CurrentGame::userSaveGame;
  return {PresentsForOnce::WasGivenForLikingThePage(), device.timesFacebookLikeHasBeenShowed,
          device.lastTimeFacebookWindowWasShowed};
}

bool LikeFacebookWindow::OpenAutomaticallyIfNeeded() {
  if (!Asked().IsDue(1, 7, true)) return false;
  QevWindow::Of<LikeFacebookWindow>().Open();
  return true;
}

void LikeFacebookWindow::Open() {
  Asked().Register();
  // Taken from the button, so the texts promise what a tap will give.
  std::string reward = std::to_string(facebookLikeButton->GetHardcoinsReward());
  hardcoinsRewardLabel->text = "+" + reward;
  rewardMsgLabel->text = Words::Key("LIKE_FACEBOOK_WINDOW_REWARD_LINE2", {reward});
  QevWindow::Open();
  SlideUp(*this);
}

void LikeFacebookWindow::OnCreate() {
  QevWindow::OnCreate();
  // OnPressed is raised before the button does anything else, so this window is told to close
  // before the gift or a connection error is shown.
  facebookLikeButton->OnPressed.Add(this, [this] { Close(true); });
  noBtn->OnClickEvent.Add(this, [this](Object&) { Close(true); });
}
