/*
 * Sets the label of a sign-in button and whether it can be pressed; when isLoginEnabled is false,
 * that overrules the status asked for.
 */
#include "windows/common/options/FacebookLoginButtonHelper.h"

#include "engine/ui/button.h"

DESCRIBE(FacebookLoginButtonHelper) { type.Base<Component>(); }
DESCRIBE(DisableIfFacebookDisabled) { type.Base<Component>(); }

// Only ever disables: while logins are enabled, the last status stays until ChangeStatus is
// called.
void FacebookLoginButtonHelper::CheckStatus() {
  if (!isLoginEnabled) ChangeStatus(Status::DISABLED);
}
void FacebookLoginButtonHelper::OnPause(bool paused) {
  if (!paused) CheckStatus();
}

void FacebookLoginButtonHelper::ChangeStatus(Status status) {
  if (!isLoginEnabled) status = Status::DISABLED;
  Get<VeltrinButton>()->SetInteractable(status == Status::NOT_LOGGED || status == Status::LOGGED);
  // DISABLED and NOT_INITIALIZED carry the login text too.
  if (auto* button = Get<Button>())
    button->label = Words::Key(status == Status::LOGGED ? FACEBOOK_BUTTON_DISABLED_KEY : SETTINGS_LOGIN_KEY);
}

void DisableIfFacebookDisabled::OnEnable() {
  if (!FacebookLoginButtonHelper::isLoginEnabled) object->SetActive(false);
}
