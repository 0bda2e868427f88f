#include "windows/common/news/RateWindow.h"

#include "core/texts/VeltrinLocalization.h"
#include "data/player/CurrentGame.h"
#include "data/player/UserLocalData.h"
#include "data/storage/SaveGameManager.h"
#include "online/PlayFabCore.h"
#include "rules/gladiators/FighterSurroundings.h"
#include "rules/matches/factory/MatchResults.h"
#include "services/Device.h"
#include "services/Services.h"
#include "services/Sharing.h"
#include "services/Support.h"

DESCRIBE(RateWindow) {
  type.Base<QevWindow>();
  FIELDS(rateBtn, noBtn);
}
DESCRIBE(SendUsFeedbackWindow) {
  type.Base<QevWindow>();
  FIELDS(m_sendUsFeedBackButton, noBtn, supportMail);
}

bool RateWindow::CanShow() {
  const UserLocalData& device = *CurrentGame::userSaveGame;
  const auto& last = MatchResults::LastMatchResult;
  bool hasWon = last && last->winner && last->winner->id == CurrentGame::UserId();
  if (device.rateThisApp || !hasWon || FighterSurroundings::IsTutorialActive()) return false;
  int times = device.timesRateWindowHasBeenShowed;
  double days = (CurrentGame::ServerTime() - device.lastTimeRateWindowWasShowed).TotalSeconds() / 86400;
  return times < MAX_TIMES_TO_SHOW && days > (times == 0 ? DAYS_BETWEEN_OPENS_FIRST_TIME : DAYS_BETWEEN_OPENS);
}

bool RateWindow::OpenAutomaticallyIfNeeded() {
  if (!CanShow()) return false;
  QevWindow::Of<RateWindow>().Open();
  return true;
}

void RateWindow::Open() {
  UserLocalData& device = *CurrentGame::userSaveGame;
  ++device.timesRateWindowHasBeenShowed;
  device.lastTimeRateWindowWasShowed = CurrentGame::ServerTime();
  SaveGameManager::Instance->SaveGame(false, true);
  QevWindow::Open();
}

void RateWindow::OnCreate() {
  QevWindow::OnCreate();
  auto tell = [](const char* answer) {
    PlayFabCore::SendEvent("UI Interaction", {{"type", "Button"}, {"name", "RateThisApp"}, {"action", answer}});
  };
  rateBtn->OnClickEvent.Add(this, [this, tell](Object&) {
    Services::Get().device.OpenStorePage();
    CurrentGame::userSaveGame->rateThisApp = true;
    SaveGameManager::Instance->SaveGame(false, true);
    Close(true);
    tell("SI");
  });
  noBtn->OnClickEvent.Add(this, [this, tell](Object&) {
    tell("NO");
    Close(true);
    QevWindow::Of<SendUsFeedbackWindow>().Open();
  });
}

void SendUsFeedbackWindow::OnCreate() {
  QevWindow::OnCreate();
  noBtn->OnClickEvent.Add(this, [this](Object&) { Close(true); });
  m_sendUsFeedBackButton->OnClickEvent.Add(this, [this](Object&) {
    Close(true);
    Services::Get().support.ShowConversation();
    Services::Get().sharing.Mail(supportMail, VeltrinLocalization::Get("FEEDBACK_TITLE"), "");
  });
}
