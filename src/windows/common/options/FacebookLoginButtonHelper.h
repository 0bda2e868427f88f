#pragma once
#include "windows/common/VeltrinButton.h"

// Beside a button that signs in with an account of the player: what it says, and whether it can be pressed.
class FacebookLoginButtonHelper : public Component {
 public:
  enum class Status { NOT_INITIALIZED, NOT_LOGGED, LOGGED, DISABLED };
  static constexpr const char* FACEBOOK_BUTTON_DISABLED_KEY = "FACEBOOK_BUTTON_DISABLED";
  static constexpr const char* SETTINGS_LOGIN_KEY = "SETTINGS_LOGIN";
  static inline bool isLoginEnabled = true;  // as the game's first scene has it
  DESCRIBED_CLASS(FacebookLoginButtonHelper)

  void CheckStatus();
  void ChangeStatus(Status status);

 protected:
  void OnEnable() override { CheckStatus(); }
  void OnPause(bool paused) override;
};

// Only there where players may sign in.
class DisableIfFacebookDisabled : public Component {
 public:
  DESCRIBED_CLASS(DisableIfFacebookDisabled)

 protected:
  void OnEnable() override;
};
