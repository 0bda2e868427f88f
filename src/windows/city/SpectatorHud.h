/*
 * A HUD that can be reached through a static Instance and that shows or hides its two buttons
 * together.
 */
#pragma once
#include "windows/city/AbstractHud.h"
#include "windows/common/VeltrinButton.h"

// Over another player's city: whose it is, and the way home.
class SpectatorHud : public AbstractHud {
 public:
  // Set in OnCreate, so it is empty until such a screen has been created.
  static inline Ref<SpectatorHud> Instance;
  DESCRIBED_CLASS(SpectatorHud)
  SpectatorHud() { isSpectatorHud = true; }

 protected:
  void OnCreate() override;

 private:
  void OnGoBack(Object&);
  void ViewGladiatorsButton_OnClickEvent(Object&);
  void HandleOnWindowsOpen() { ShowButtons(false); }
  void HandleOnWindowsClose() { ShowButtons(true); }
  void ShowButtons(bool on);
  Ref<VeltrinButton> goBackButton, viewGladiatorsButton;
};
