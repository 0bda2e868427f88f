#pragma once
#include "windows/common/news/RateWindow.h"

class Text;

// Reminds the player that an account keeps his city safe. The first one brings him a present, wherever he signs in.
class FacebookReminderWindow : public QevWindow {
 public:
  int hcOnLoigIn = 5;  // hard coins
  DESCRIBED_CLASS(FacebookReminderWindow)
  FacebookReminderWindow() { closeIfBackgroundIsClicked = false; }
  // The reminder, or the present of whoever has signed in.
  static bool OpenAutomaticallyIfNeeded();
  void Open() override;

 protected:
  void OnCreate() override;

 private:
  static Invitation Asked();
  static bool IsSignedIn();
  void GivePresent();
  void Connect(Object&);
  Ref<Text> hcRewardText;
  Ref<VeltrinButton> connectFacebookButton, noBtn;
};
