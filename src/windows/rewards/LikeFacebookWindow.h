#pragma once
#include "windows/common/news/RateWindow.h"

class FacebookLikeButton;

// Invites the player to the game's page, with the present that his first visit brings.
class LikeFacebookWindow : public QevWindow {
 public:
  static constexpr double DAYS_BETWEEN_OPENS_FIRST_TIME = 1, DAYS_BETWEEN_OPENS = 7;
  DESCRIBED_CLASS(LikeFacebookWindow)
  static bool CanShow();
  static bool OpenAutomaticallyIfNeeded();
  void Open() override;

 protected:
  void OnCreate() override;

 private:
  static Invitation Asked();
  Ref<FacebookLikeButton> facebookLikeButton;
  Ref<Text> hardcoinsRewardLabel;
  Ref<VeltrinButton> noBtn;
};
