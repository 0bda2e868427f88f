/*
 * Decides when a player may be asked to rate the game, and runs the two windows for it. Invitation
 * holds the rules and writes to the device's record; RateWindow registers each opening there, then
 * leads to the store or, on a no, to SendUsFeedbackWindow, which leads to the support
 * conversation.
 */
#include "windows/common/news/RateWindow.h"

#include "core/utils/PlatformUtilsManager.h"
#include "data/player/CurrentGame.h"
#include "data/player/DeveloperMode.h"
#include "data/player/UserLocalData.h"
#include "data/storage/SaveSoon.h"
#include "engine/ui/motion.h"
#include "rules/gladiators/FighterSurroundings.h"
#include "rules/matches/factory/MatchResults.h"
#include "windows/common/news/SupportDesk.h"

DESCRIBE(RateWindow) {
  type.Base<QevWindow>();
  FIELDS(rateBtn, noBtn);
}
DESCRIBE(SendUsFeedbackWindow) {
  type.Base<QevWindow>();
  FIELDS(m_sendUsFeedBackButton, noBtn);
}

void SlideUp(QevWindow& window) {
  constexpr float WAY = 1000, SECONDS = 0.8f;
  Motion::SlideIn(*window.Get<Rect>(), {0, WAY}, SECONDS);
}

// Gives no value when the invitation was accepted, the last match is unknown or not won, it was
// shown three times already, or the tutorial is running. Otherwise it gives fractions of days:
// 43200 seconds are 0.5.
std::optional<double> Invitation::DaysSince() const {
  const auto& last = MatchResults::LastMatchResult;
  bool hasWon = last && last->IsWinner(CurrentGame::UserId());
  if (isAccepted || !hasWon || timesShown >= MAX_TIMES_TO_SHOW || FighterSurroundings::IsTutorialActive()) return {};
  return (CurrentGame::ServerTime() - lastShown).TotalSeconds() / 86400;
}

bool Invitation::IsDue(double daysAtFirst, double daysBetween, bool mayBeExact) const {
  constexpr double AT_FIRST = 0, BETWEEN = 0.3;  // for developers
  auto days = DaysSince();
  if (DeveloperMode::DeveloperMenuEnabled()) daysAtFirst = AT_FIRST, daysBetween = BETWEEN;
  // RateWindow passes 2 and 8 without exactness: the first time needs more than 2 days, 2.0 being
  // too few, and each later time more than 8 since the last.
  double least = timesShown == 0 ? daysAtFirst : daysBetween;
  return days && (mayBeExact ? *days >= least : *days > least);
}

// Const although it changes the record: the two fields are references, and const does not reach
// what they refer to.
void Invitation::Register() const {
  ++timesShown;
  lastShown = CurrentGame::ServerTime();
  SaveSoon();
}

Invitation RateWindow::Asked() {
  UserLocalData& device = *CurrentGame::userSaveGame;
  return {device.rateThisApp, device.timesRateWindowHasBeenShowed, device.lastTimeRateWindowWasShowed};
}

bool RateWindow::OpenAutomaticallyIfNeeded() {
  if (!Asked().IsDue(2, 8, false)) return false;
  QevWindow::Of<RateWindow>().Open();
  return true;
}

void RateWindow::Open() {
  // Counted here and not in OpenAutomaticallyIfNeeded, so an opening from anywhere else uses up a
  // turn too.
  Asked().Register();
  QevWindow::Open();
  SlideUp(*this);
}

void RateWindow::OnCreate() {
  QevWindow::OnCreate();
  rateBtn->OnClickEvent.Add(this, [this](Object&) {
    PlatformUtilsManager::OpenAppInStore();
    // Set by the press alone, whatever the player then does in the store; from now on DaysSince
    // gives nothing.
    CurrentGame::userSaveGame->rateThisApp = true;
    SaveSoon();
    Close(true);
  });
  noBtn->OnClickEvent.Add(this, [this](Object&) {
    Close(true);
    QevWindow::Of<SendUsFeedbackWindow>().Open();
  });
}

void SendUsFeedbackWindow::OnCreate() {
  QevWindow::OnCreate();
  noBtn->OnClickEvent.Add(this, [this](Object&) { Close(true); });
  m_sendUsFeedBackButton->OnClickEvent.Add(this, [this](Object&) {
    Close(true);
    SupportDesk::ShowConversation();
  });
}
