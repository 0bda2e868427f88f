#include "windows/common/visits/VisitCityManager.h"

#include "core/scenes/SceneSignals.h"
#include "core/texts/VeltrinLocalization.h"
#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "data/player/UserInfo.h"
#include "data/storage/SaveGameManager.h"
#include "engine/base/log.h"
#include "online/PfLeaderboard.h"
#include "online/QevOnlineManager.h"
#include "rules/rivals/GrownPlayer.h"
#include "services/Services.h"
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
  auto host = std::make_shared<Host>();
  if (!playerId.empty()) {
    Download(playerId, host);
    Wait answered = Until([host] { return host->isAnswered; }, LONGEST_ANSWER);
    co_await answered;
  }
  if (std::string refusal = Refusal(playerId, *host); !refusal.empty()) {
    isVisiting = false;
    ErrorMessageManager::Instance().ShowError(VeltrinLocalization::Get(refusal), true);
    co_return;
  }
  QevWindow::CloseAll();
  SceneSignals::WantsVisit.Raise(host->city, host->user);
}

// Players of this game keep their city on the server. Those whom the server plays have none: theirs is made as it would
// be by now.
void VisitCityManager::Download(const std::string& playerId, std::shared_ptr<Host> host) {
  auto takeUser = [this, playerId, host](std::shared_ptr<UserInfo> user) {
    host->user = user;
    if (!user) return void(host->isAnswered = true);
    SaveGameManager::DownloadByUploadId(playerId, {this, [host](std::shared_ptr<GameData> city) {
                                                     host->city = city;
                                                     host->isAnswered = true;
                                                   }});
  };
  Services::Get().backend.Ask(GetPlayerProfile{playerId}, {this, [playerId, host, takeUser](const auto& result) {
                                                             const PlayerProfile& player = result.answer.player;
                                                             if (!result.IsSuccess())
                                                               return void(host->isAnswered = true);
                                                             if (!player.isRival)
                                                               return QevOnlineManager::Instance->DownloadUserInfo(
                                                                   takeUser, playerId);
                                                             GrownPlayer grown = GrownPlayer::Make(player);
                                                             *host = {grown.user, grown.game, true};
                                                           }});
}

std::string VisitCityManager::Refusal(const std::string& playerId, const Host& host) {
  if (playerId.empty()) return ERROR_COMPATIBILITY_VERSION;
  if (!host.user) return Log::Error("[VisitCity] Unable to download user info!"), "ERROR_PROBLEM_LOADING_DATA";
  if (!host.city) return Log::Error("[VisitCity] Unable to download game data!"), "ERROR_PROBLEM_LOADING_DATA";
  if (host.user->GetCompatibilityVersion() == CurrentGame::compatibilityVersion) return "";
  Log::Error("[VisitCity] Error visiting user city because is not compatible with your game version.");
  return ERROR_COMPATIBILITY_VERSION;
}
