#pragma once
#include "engine/ui/text.h"
#include "services/SignIn.h"
#include "windows/common/VeltrinButton.h"

// The player's accounts elsewhere, and the way to give up the one of the game.
class AccountPanel : public Component {
 public:
  // Whoever keeps the game online plugs these in; they answer whether it was done.
  static inline std::function<void(SignInKind, Reply<bool>)> signIn, signOut;
  std::string supportMail;
  DESCRIBED_CLASS(AccountPanel)

  void LoginGooglePlay(Object& pressed);
  void LoginApple(Object& pressed);
  void LogoutApple(Object& pressed);
  void LogoutGames(Object& pressed);
  void SetAppleButton(bool visible, bool enabled);
  void DeleteAccountButton_OnClickEvent(Object&);
  void ShowDeleteAccountForm();  // as a mail that the player sends

 protected:
  void OnCreate() override;
  void OnEnable() override { ShowAccounts(); }

 private:
  void ShowAccounts();
  void Login(SignInKind kind, Object& pressed);
  void Logout(SignInKind kind, Object& pressed);
  void CloseWindow();
  Ref<VeltrinButton> playBtn, gamesBtnLogout, appleBtnLogin, appleBtnLogout, deleteAccountButton;
  Ref<Text> supportAddress;  // for whoever has no mail program
};
