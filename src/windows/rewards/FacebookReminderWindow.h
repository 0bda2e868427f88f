#pragma once
#include "windows/common/news/RateWindow.h"

class Text;

// Reminds the player that an account keeps his city safe. The first one brings him a present, wherever he signs in.
class FacebookReminderWindow : public QevWindow {
 public:
  int hcOnLoigIn = 5;  // hard coins
  DESCRIBED_CLASS(FacebookReminderWindow)
  FacebookReminderWindow() { closeIfBackgroundIsClicked = false; }
  static bool OpenAutomaticallyIfNeeded();
  static bool GivePresentIfNeeded();  // to whoever has signed in
  void Open() override;

 protected:
  void OnCreate() override;

 private:
  static Invitation Asked();
  static bool IsSignedIn();
  static bool IsPresentDue();  // as soon as he is signed in
  void Connect(Object&);
  Ref<Text> hcRewardText;
  Ref<VeltrinButton> connectFacebookButton, noBtn;
};
