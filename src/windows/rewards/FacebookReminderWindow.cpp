/*
 * Asks a player without a linked account to sign in, and rewards the first link with hard coins.
 * OpenAutomaticallyIfNeeded decides whether to ask, and Connect only signs in and closes the
 * window. The gift is made apart from that, by GivePresentIfNeeded, which has to be called once
 * the player is signed in. Both rest on IsPresentDue and differ in whether an account is linked.
 */
#include "windows/rewards/FacebookReminderWindow.h"

#include "core/texts/VeltrinLocalization.h"
#include "data/player/BelongingsRecords.h"
#include "data/player/CurrentGame.h"
#include "engine/base/figures.h"
#include "engine/ui/text.h"
#include "online/QevOnlineManager.h"
#include "rules/rewards/gifts/PresentsForOnce.h"
#include "windows/common/options/AccountPanel.h"
#include "windows/common/options/FacebookLoginButtonHelper.h"
#include "windows/rewards/PendingRewardsWindow.h"

DESCRIBE(FacebookReminderWindow) {
  type.Base<QevWindow>();
  FIELDS(hcOnLoigIn, hcRewardText, connectFacebookButton, noBtn);
}

using Status = FacebookLoginButtonHelper::Status;

void FacebookReminderWindow::OnCreate() {
  QevWindow::OnCreate();
  connectFacebookButton->OnClickEvent.Add(this, &FacebookReminderWindow::Connect);
  noBtn->OnClickEvent.Add(this, [this](Object&) { Close(true); });
}

bool FacebookReminderWindow::IsSignedIn() { return QevOnlineManager::LinkedAccount().has_value(); }

Invitation FacebookReminderWindow::Asked() {
  // Dereferenced without a check, so a saved game must be loaded before anything here is asked.
  UserLocalData& device = *CurrentGame::userSaveGame;
  return {IsSignedIn(), device.timesAccountReminderWasShown, device.lastTimeAccountReminderWasShown};
}

namespace {
// For something else: one request a day is enough.
bool WasAskedToday() {
  const UserLocalData& device = *CurrentGame::userSaveGame;
  auto isRecent = [](int times, DateTime shown) {
    // Less than a full day, so a request at 20:00 blocks others until 16:00 the next day and a
    // player who comes at the same hour isn't put off. A window with a count of 0 is passed over,
    // whatever its date.
    constexpr double HOURS = 20;
    return times > 0 && (CurrentGame::ServerTime() - shown).TotalSeconds() < HOURS * 3600;
  };
  return isRecent(device.timesRateWindowHasBeenShowed, device.lastTimeRateWindowWasShowed) ||
         isRecent(device.timesFacebookLikeHasBeenShowed, device.lastTimeFacebookWindowWasShowed);
}
}  // namespace

bool FacebookReminderWindow::IsPresentDue() {
  // Says nothing about being signed in: the present is still to be had, and the callers check the
  // account themselves.
  return FacebookLoginButtonHelper::isLoginEnabled && QevOnlineManager::IsOnline() &&
         !CurrentGame::Belongings().hasAccountGift;
}

bool FacebookReminderWindow::OpenAutomaticallyIfNeeded() {
  constexpr double DAYS_AT_FIRST = 0.5, DAYS_BETWEEN = 5;
  if (!IsPresentDue() || IsSignedIn() || WasAskedToday() || !Asked().IsDue(DAYS_AT_FIRST, DAYS_BETWEEN, false))
    return false;
  Of<FacebookReminderWindow>().Open();
  return true;
}

void FacebookReminderWindow::Open() {
  // Counted here and not in OpenAutomaticallyIfNeeded, so a window opened directly counts as a
  // reminder too.
  Asked().Register();
  hcRewardText->text = Signed(hcOnLoigIn);
  // An earlier attempt may have left the button in another status.
  connectFacebookButton->Get<FacebookLoginButtonHelper>()->ChangeStatus(Status::NOT_LOGGED);
  QevWindow::Open();
}

// Answers true only when a gift was made and its window opened. The amount is the one the reminder
// window promises.
bool FacebookReminderWindow::GivePresentIfNeeded() {
  if (!IsPresentDue() || !IsSignedIn()) return false;
  auto gift = PresentsForOnce::ForLinkingAnAccount(Of<FacebookReminderWindow>().hcOnLoigIn);
  if (gift) Of<PendingGiftRewardsWindow>().Open(gift);
  return gift != nullptr;
}

// The present comes when the city is quiet again: the account may lead to another one.
void FacebookReminderWindow::Connect(Object&) {
  if (!AccountPanel::signIn) return;
  auto* button = connectFacebookButton->Get<FacebookLoginButtonHelper>();
  // Stands while the sign-in is under way; the callback replaces it whatever the outcome.
  button->ChangeStatus(Status::NOT_INITIALIZED);
  AccountPanel::signIn(SignInKind::Identity, {this, [this, button](bool isSignedIn) {
                                                button->ChangeStatus(isSignedIn ? Status::LOGGED : Status::NOT_LOGGED);
                                                // After a failure the window stays open, with the
                                                // button back as it was for another try.
                                                if (isSignedIn) Close(true);
                                              }});
}
