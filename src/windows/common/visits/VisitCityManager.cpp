/*
 * Fetches another player's game and signals the scene to show his city, or to go home again. The
 * answer comes through a callback, which drops outdated requests, asks Refusal for an objection
 * and only then closes the windows and raises the signal.
 */
#include "windows/common/visits/VisitCityManager.h"

#include "core/scenes/SceneSignals.h"
#include "data/player/CurrentGame.h"
#include "data/player/UserInfo.h"
#include "engine/base/log.h"
#include "rules/rivals/OtherPlayer.h"
#include "windows/common/AwaitedAnswer.h"
#include "windows/common/QevWindow.h"
#include "windows/common/popups/ErrorMessageManager.h"

DESCRIBE(VisitCityManager) {
  type.Base<Component>();
  FIELDS(viewFighters, viewStorehouse, viewArmory);
}

Ref<VisitCityManager> VisitCityManager::instance;

namespace {
int lastAskedFor = 0;  // of all visits: the others are forgotten
}

void VisitCityManager::OnCreate() {
  if (!instance) instance = this;
}

void VisitCityManager::VisitCity(const std::string& playerId, const std::string& actionDetail, Object* row) {
  Log::Info("[VisitCity] {0}", actionDetail);
  // Each request takes the next number. If A is asked for as 1 and then B as 2, A's answer finds 1
  // != 2 and is dropped, even if it comes last.
  auto visit = [playerId, askedFor = ++lastAskedFor](const std::shared_ptr<GrownPlayer>& host) {
    if (askedFor != lastAskedFor) return;
    if (std::string refusal = Refusal(playerId, host.get()); !refusal.empty())
      return ErrorMessageManager::Tell({refusal});
    QevWindow::CloseAll();
    SceneSignals::WantsVisit.Raise(host->game, host->user);
  };
  if (row)
    OtherPlayer::Load(playerId, AwaitedAnswer::To(*row, visit));
  else
    OtherPlayer::Load(playerId, visit);
}

void VisitCityManager::VisitMyCityAsSpectator() { VisitCity(CurrentGame::UserId(), "Development"); }

bool VisitCityManager::IsVisiting() { return CurrentGame::isSpectator; }

void VisitCityManager::LeaveCity() {
  if (IsVisiting()) SceneSignals::WantsHome.Raise();
}

std::string VisitCityManager::Refusal(const std::string& playerId, const GrownPlayer* host) {
  // An empty id is judged before the host, so it gets the version message rather than the loading
  // error. An empty result means that the visit may begin.
  if (playerId.empty()) return ERROR_COMPATIBILITY_VERSION;
  if (!host) return Log::Error("[VisitCity] Unable to download game data!"), "ERROR_PROBLEM_LOADING_DATA";
  if (host->user->GetCompatibilityVersion() == CurrentGame::compatibilityVersion) return "";
  Log::Error("[VisitCity] Error visiting user city because is not compatible with your game version.");
  return ERROR_COMPATIBILITY_VERSION;
}
