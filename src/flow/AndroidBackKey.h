#pragma once
#include "engine/world/component.h"

// What the back key means, one thing at a time: it presses the cross of what lies on top, else it leads back from where
// the player is. A window that handles the key itself comes first.
class AndroidBackKey : public Component {
 public:
  void OnBackKeyPush();
  DESCRIBED_CLASS(AndroidBackKey)

 protected:
  void OnLateFrame() override;

 private:
  static void AskToLeave();
  static void LeaveFight();
};
