#include "windows/common/options/AccountPanel.h"

#include "core/texts/VeltrinLocalization.h"
#include "engine/ui/button.h"
#include "services/Services.h"
#include "services/Sharing.h"
#include "windows/common/options/OptionRecord.h"
#include "windows/common/popups/YesNoWindow.h"

Event<const SignInResult&> AccountPanel::OnSignedIn;
Event<> AccountPanel::OnSignedOut;

DESCRIBE(AccountPanel) {
  type.Base<Component>();
  FIELDS(supportMail, playBtn, appleBtnLogin, appleBtnLogout, deleteAccountButton);
}

void AccountPanel::OnCreate() {
  playBtn->OnClickEvent.Add(this, &AccountPanel::LoginGooglePlay);
  appleBtnLogin->OnClickEvent.Add(this, &AccountPanel::LoginApple);
  appleBtnLogout->OnClickEvent.Add(this, &AccountPanel::LogoutApple);
  deleteAccountButton->OnClickEvent.Add(this, &AccountPanel::DeleteAccountButton_OnClickEvent);
}

void AccountPanel::ShowAccounts() {
  auto isSignedIn = [](SignInKind kind) { return Services::Exist() && Services::Get().signIn.IsSignedIn(kind); };
  bool plays = isSignedIn(SignInKind::Games), isLinked = isSignedIn(SignInKind::Identity);
  playBtn->SetInteractable(Services::Exist() && !plays);
  playBtn->Get<Button>()->label = Words::Key(plays ? "OPTIONS_SIGNED_IN" : "OPTIONS_SIGN_IN");
  SetAppleButton(!isLinked, Services::Exist());
  appleBtnLogout->object->SetActive(isLinked);
}
void AccountPanel::SetAppleButton(bool visible, bool enabled) {
  appleBtnLogin->object->SetActive(visible);
  appleBtnLogin->SetInteractable(enabled);
}
void AccountPanel::CloseWindow() {
  if (auto* window = object->GetInParents<QevWindow>()) window->Close(true);
}

void AccountPanel::LoginGooglePlay(Object&) {
  playBtn->SetInteractable(false);
  Services::Get().signIn.Start(SignInKind::Games, {this, [this](const SignInResult&) { ShowAccounts(); }});
}
void AccountPanel::LoginApple(Object&) {
  SetAppleButton(true, false);
  Services::Get().signIn.Start(SignInKind::Identity, {this, [this](const SignInResult& result) {
                                                        if (!result.IsSignedIn()) return ShowAccounts();
                                                        CloseWindow();
                                                        OnSignedIn.Raise(result);
                                                      }});
}
void AccountPanel::LogoutApple(Object&) {
  Services::Get().signIn.End(SignInKind::Identity);
  CloseWindow();
  OnSignedOut.Raise();
}

void AccountPanel::DeleteAccountButton_OnClickEvent(Object&) {
  auto answer = [self = Ref(this)](bool yes) {
    if (self) yes ? self->ShowDeleteAccountForm() : self->CloseWindow();
  };
  QevWindow::Of<YesNoWindow>().Open(answer, "DELETE_ACCOUNT_TITLE", "DELETE_ACCOUNT_BODY", false);
}
void AccountPanel::ShowDeleteAccountForm() {
  const std::string& player = OptionRecord::Device().user->GetUserId();
  if (Services::Exist())
    Services::Get().sharing.Mail(supportMail, VeltrinLocalization::Get("DELETE_ACCOUNT_SUBJECT"),
                                 VeltrinLocalization::Get("DELETE_ACCOUNT_MAIL_BODY", {player}));
}
