#pragma once
#include "windows/common/news/RateWindow.h"

class FacebookLikeButton;
class Text;

// Invites the player to the game's page, with the present that his first visit brings.
class LikeFacebookWindow : public QevWindow {
 public:
  DESCRIBED_CLASS(LikeFacebookWindow)
  static bool OpenAutomaticallyIfNeeded();
  void Open() override;

 protected:
  void OnCreate() override;

 private:
  static Invitation Asked();
  Ref<FacebookLikeButton> facebookLikeButton;
  Ref<Text> hardcoinsRewardLabel, rewardMsgLabel;
  Ref<VeltrinButton> noBtn;
};
