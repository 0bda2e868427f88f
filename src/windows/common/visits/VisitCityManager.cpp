#include "windows/common/visits/VisitCityManager.h"

#include "core/scenes/SceneSignals.h"
#include "core/texts/VeltrinLocalization.h"
#include "data/player/CurrentGame.h"
#include "data/player/UserInfo.h"
#include "engine/base/log.h"
#include "engine/world/scenes.h"
#include "rules/rivals/OtherPlayer.h"
#include "windows/common/QevWindow.h"
#include "windows/common/popups/ErrorMessageManager.h"

DESCRIBE(VisitCityManager) {
  type.Base<Component>();
  FIELDS(viewFighters, viewStorehouse, viewArmory);
}

Ref<VisitCityManager> VisitCityManager::instance;

void VisitCityManager::OnCreate() {
  if (!instance) instance = this;
  isVisiting = false;
}

void VisitCityManager::VisitCity(const std::string& playerId, const std::string& actionDetail) {
  if (!instance) return;
  Log::Info("[VisitCity] {0}", actionDetail);
  instance->visit_.Stop();
  instance->visit_ = instance->StartTask(instance->Visit(playerId));
}

void VisitCityManager::VisitMyCityAsSpectator() { VisitCity(CurrentGame::UserId(), "Development"); }

void VisitCityManager::LeaveCity() {
  if (instance) instance->visit_.Stop();
  bool isAway = CurrentGame::isSpectator;
  isVisiting = false;
  if (isAway) SceneSignals::WantsHome.Raise();
}

Routine VisitCityManager::Visit(std::string playerId) {
  isVisiting = true;
  const std::string from = Scenes::Active();
  struct Answer {
    bool isThere = false;
    std::shared_ptr<GrownPlayer> host;
  };
  auto answer = std::make_shared<Answer>();
  if (!playerId.empty()) {
    OtherPlayer::Load(playerId, [answer](std::shared_ptr<GrownPlayer> host) { *answer = {true, std::move(host)}; });
    Wait answered = Until([answer] { return answer->isThere; }, LONGEST_ANSWER);
    co_await answered;
  }
  if (Scenes::Active() != from) {  // he has thought better of it
    isVisiting = false;
    co_return;
  }
  std::shared_ptr<GrownPlayer> host = answer->host;
  if (std::string refusal = Refusal(playerId, host.get()); !refusal.empty()) {
    isVisiting = false;
    ErrorMessageManager::Instance().ShowError(VeltrinLocalization::Get(refusal), true);
    co_return;
  }
  QevWindow::CloseAll();
  SceneSignals::WantsVisit.Raise(host->game, host->user);
}

std::string VisitCityManager::Refusal(const std::string& playerId, const GrownPlayer* host) {
  if (playerId.empty()) return ERROR_COMPATIBILITY_VERSION;
  if (!host) return Log::Error("[VisitCity] Unable to download game data!"), "ERROR_PROBLEM_LOADING_DATA";
  if (host->user->GetCompatibilityVersion() == CurrentGame::compatibilityVersion) return "";
  Log::Error("[VisitCity] Error visiting user city because is not compatible with your game version.");
  return ERROR_COMPATIBILITY_VERSION;
}
