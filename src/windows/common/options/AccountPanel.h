#pragma once
#include "services/SignIn.h"
#include "windows/common/VeltrinButton.h"

// The player's accounts elsewhere, and the way to give up the one of the game.
class AccountPanel : public Component {
 public:
  // The player has signed in or out in the options: whoever keeps the game online goes on from there.
  static Event<const SignInResult&> OnSignedIn;
  static Event<> OnSignedOut;
  std::string supportMail;
  DESCRIBED_CLASS(AccountPanel)

  void LoginGooglePlay(Object&);
  void LoginApple(Object&);
  void LogoutApple(Object&);
  void SetAppleButton(bool visible, bool enabled);
  void DeleteAccountButton_OnClickEvent(Object&);
  void ShowDeleteAccountForm();  // as a mail that the player sends

 protected:
  void OnCreate() override;
  void OnEnable() override { ShowAccounts(); }

 private:
  void ShowAccounts();
  void CloseWindow();
  Ref<VeltrinButton> playBtn, appleBtnLogin, appleBtnLogout, deleteAccountButton;
};
