/*
 * Signs the player in to and out of two outside accounts, Games and Identity, and starts the
 * giving up of the game's own. The presses end in Login or Logout, which hand the work to the
 * static functions signIn and signOut and lay an AwaitedAnswer over the pressed button until the
 * reply comes. ShowAccounts sets the buttons from what Services says, after a login and each time
 * the panel is enabled.
 */
#include "windows/common/options/AccountPanel.h"

#include "core/texts/VeltrinLocalization.h"
#include "engine/ui/button.h"
#include "services/GamesService.h"
#include "services/Services.h"
#include "services/Sharing.h"
#include "windows/common/AwaitedAnswer.h"
#include "windows/common/options/FacebookLoginButtonHelper.h"
#include "windows/common/options/OptionRecord.h"
#include "windows/common/popups/YesNoWindow.h"

DESCRIBE(AccountPanel) {
  type.Base<Component>();
  FIELDS(supportMail, playBtn, gamesBtnLogout, appleBtnLogin, appleBtnLogout, deleteAccountButton, supportAddress);
}

void AccountPanel::OnCreate() {
  playBtn->OnClickEvent.Add(this, &AccountPanel::LoginGooglePlay);
  gamesBtnLogout->OnClickEvent.Add(this, &AccountPanel::LogoutGames);
  appleBtnLogin->OnClickEvent.Add(this, &AccountPanel::LoginApple);
  appleBtnLogout->OnClickEvent.Add(this, &AccountPanel::LogoutApple);
  deleteAccountButton->OnClickEvent.Add(this, &AccountPanel::DeleteAccountButton_OnClickEvent);
  supportAddress->text = supportMail;
}

namespace {
FacebookLoginButtonHelper::Status StatusOf(bool isSignedIn) {
  using Status = FacebookLoginButtonHelper::Status;
  // Without signIn nobody could carry out a press, so the button stays dead even for a player who
  // is signed in.
  return !AccountPanel::signIn ? Status::NOT_INITIALIZED : isSignedIn ? Status::LOGGED : Status::NOT_LOGGED;
}
}  // namespace

void AccountPanel::ShowAccounts() {
  auto isSignedIn = [](SignInKind kind) { return Services::Exist() && Services::Get().signIn.IsSignedIn(kind); };
  bool plays = isSignedIn(SignInKind::Games), isLinked = isSignedIn(SignInKind::Identity);
  playBtn->Get<FacebookLoginButtonHelper>()->ChangeStatus(StatusOf(plays));
  // Has to follow ChangeStatus, which writes the label itself; once signed in, the button leads to
  // the achievements instead of a login.
  if (plays) playBtn->Get<Button>()->label = Words::Key("ACHIEVEMENTS");
  gamesBtnLogout->object->SetActive(plays);  // it may be a guest's, and the way home of whoever owns the device
  SetAppleButton(!isLinked, bool(signIn));
  appleBtnLogout->object->SetActive(isLinked);
}
void AccountPanel::SetAppleButton(bool visible, bool enabled) {
  appleBtnLogin->object->SetActive(visible);
  using Status = FacebookLoginButtonHelper::Status;
  // LOGGED is not needed here: ShowAccounts hides this button as soon as the Identity account is
  // linked.
  appleBtnLogin->Get<FacebookLoginButtonHelper>()->ChangeStatus(enabled ? Status::NOT_LOGGED : Status::NOT_INITIALIZED);
}
void AccountPanel::CloseWindow() {
  if (auto* window = object->GetInParents<QevWindow>(); window && window->IsOpened()) window->Close(true);
}

void AccountPanel::Login(SignInKind kind, Object& pressed) {
  // The overlay is tested because it may be gone before the answer. ShowAccounts runs after a
  // refusal too, so the buttons follow Services and not the answer.
  signIn(kind, {this, [this, kind, awaited = Ref(AwaitedAnswer::LieOver(pressed))](bool isSignedIn) {
                  if (awaited) awaited->End();
                  ShowAccounts();
                  // After a Games login the window stays, with the button now offering the
                  // achievements.
                  if (isSignedIn && kind == SignInKind::Identity) CloseWindow();
                }});
}
void AccountPanel::LoginGooglePlay(Object& pressed) {
  if (Services::Exist() && Services::Get().signIn.IsSignedIn(SignInKind::Games))
    return Services::Get().games.ShowAchievements();
  Login(SignInKind::Games, pressed);
}
void AccountPanel::LoginApple(Object& pressed) { Login(SignInKind::Identity, pressed); }
void AccountPanel::LogoutGames(Object& pressed) { Logout(SignInKind::Games, pressed); }
void AccountPanel::LogoutApple(Object& pressed) { Logout(SignInKind::Identity, pressed); }
void AccountPanel::Logout(SignInKind kind, Object& pressed) {
  signOut(kind, {this, [this, awaited = Ref(AwaitedAnswer::LieOver(pressed))](bool isSignedOut) {
                   if (awaited) awaited->End();
                   if (isSignedOut) CloseWindow();
                 }});
}

void AccountPanel::DeleteAccountButton_OnClickEvent(Object&) {
  // The question may outlast the panel, hence the tested Ref. Yes opens the mail; no closes the
  // window around the panel as well.
  auto answer = [self = Ref(this)](bool yes) {
    if (self) yes ? self->ShowDeleteAccountForm() : self->CloseWindow();
  };
  QevWindow::Of<YesNoWindow>().Open(answer, "DELETE_ACCOUNT_TITLE",
                                    VeltrinLocalization::Get("DELETE_ACCOUNT_BODY", {supportMail}), false,
                                    YesNoWindow::Yes::Ends);
}
// Deletes nothing itself: it prepares a mail to supportMail whose body tells by the user id which
// account is meant. Without Services nothing opens.
void AccountPanel::ShowDeleteAccountForm() {
  const std::string& player = OptionRecord::Device().user->GetUserId();
  if (Services::Exist())
    Services::Get().sharing.Mail(supportMail, VeltrinLocalization::Get("DELETE_ACCOUNT_SUBJECT"),
                                 VeltrinLocalization::Get("DELETE_ACCOUNT_MAIL_BODY", {player}));
}
