#include "flow/SaveConflicts.h"

#include "data/migrations/VersionText.h"
#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "data/player/UserInfo.h"
#include "data/resources/QevResourcesManager.h"
#include "engine/base/log.h"
#include "engine/world/awaited.h"
#include "engine/world/world.h"
#include "flow/GameFSM.h"
#include "flow/SceneOperations.h"
#include "online/PlayFabCore.h"
#include "online/QevOnlineManager.h"
#include "online/RemoteConfiguration.h"
#include "online/Uploader.h"
#include "online/WhoPlays.h"
#include "rules/analytics/EventTracker.h"
#include "windows/common/account/SaveGameConflictWindow.h"
#include "windows/common/account/SyncWindow.h"

namespace {
constexpr double AS_LONG_AS_IT_TAKES = std::numeric_limits<double>::infinity();  // a person is asked
}

bool SaveConflicts::NeedsUpdate(const AuthenticateRequest& login) {
  return login.savedProfile && VersionText::IsVersionGreater(login.savedProfile->gameVersion, CurrentGame::gameVersion);
}

// Whether the city on the device is the one on the server, gone on with.
bool SaveConflicts::IsSameCity(const AuthenticateRequest& login) const {
  if (WhoPlays::WasSettled(login)) return true;
  const UserInfo& local = *CurrentGame::User();
  // What this device has sent can't be read there: the next upload puts it right.
  if (!login.savedProfile) return local.GetUserId() == login.UserID && login.uploader == Uploader::ThisDevice();
  const UserInfo& online = *login.savedProfile;
  // Nobody had played the city on the device when the game started. The server's can be the same only if it is as new,
  // or if the player began with this very city and has sent it from here since.
  bool isHisFirst = login.created.IsSet() && CurrentGame::gameData->m_createUserDate == login.created;
  bool isSentFromHere = login.uploader == Uploader::ThisDevice() && online.deviceName == local.deviceName;
  bool isNew = game_.FirstExecution && !WhoPlays::WasSettledFor(login.UserID);
  if (isNew && online.playerPower > 0 && !(isHisFirst && isSentFromHere)) return false;
  if (local.GetUserId() != login.UserID) return false;
  // An upload whose answer got lost is not known of here; it came from this device all the same.
  bool isFromHere =
      login.uploader.empty() ? online.deviceName == local.deviceName : login.uploader == Uploader::ThisDevice();
  bool isOwnUpload = isFromHere && online.lastTimeWriteLocalUtc <= local.lastTimeWriteLocalUtc;
  return isOwnUpload || online.lastTimeWriteOnlineUtc <= local.lastTimeWriteOnlineUtc;
}

Way SaveConflicts::Choose(bool isSent) const {
  const PlayFabCore& core = *PlayFabCore::Instance;
  const AuthenticateRequest& login = core.authRequest;
  return ChooseWay(login, {.isNew = CurrentGame::gameData->IsNew(),
                           .isUntouched = isUntouched,
                           .isOnlineOne = IsSameCity(login) && !core.simulateFirstTime,
                           .isSent = isSent,
                           .hasSignedOut = AccountLink::HasJustSignedOut(),
                           .mustWait = NeedsUpdate(login) || !GameFSM::ThereIsSpaceAvailable()});
}

Routine SaveConflicts::OverwriteLocalWithOnlineDataCheck(Way way, std::shared_ptr<PlayerDataRequest> answer) {
  const AuthenticateRequest& login = PlayFabCore::Instance->authRequest;
  Log::Info("[OnlineInit] 9 - Overwrite Check FirstExecution:{0}  JustOpened:{1} forceDataCheck:{2}",
            game_.FirstExecution, game_.startUp.JustOpened, login.ForceDataCheck);
  answer->serverUserInfo = login.savedProfile;
  if (!answer->serverUserInfo) {
    Log::Error("[OverwriteLocalWithOnlineData]  UserInfo couldn't be downloaded from online, we keep our local data");
    co_return;
  }
  co_await LoadCity(answer);
  if (!answer->serverGameData) co_return;
  answer->saveGameConflictSolved = answer->userWantToOverrideLocalDataWithOnlineData = true;
  if (way != Way::TakeOnline) co_await GetDataFromUser(way, answer);
  Log::Info("[OnlineInit] 9 - SaveGame changed check completed");
}

Routine SaveConflicts::GetDataFromUser(Way way, std::shared_ptr<PlayerDataRequest> answer) {
  SyncWindow::CloseAnywhere();
  Awaited<bool> asked;
  auto& question = way == Way::AskForAccount ? QevWindow::Of<SaveGameSocialConflictWindow>()
                                             : QevWindow::Of<SaveGameConflictWindow>();
  question.Open(asked.Taker(), *answer->serverUserInfo);
  SceneOperations::EndLoadingScreen();  // the gates of a new start would hide it
  co_await asked.Within(AS_LONG_AS_IT_TAKES);
  bool wantsOnline = answer->userWantToOverrideLocalDataWithOnlineData = *asked.Get();
  EventTracker::SimpleEvent(wantsOnline ? "Recovering game data from cloud" : "Discarting game data from cloud");
  if (!wantsOnline) GameFSM::RequireSaveAfterInit = true;
}

Routine SaveConflicts::LoadCity(std::shared_ptr<PlayerDataRequest> answer) {
  const UserInfo& online = *answer->serverUserInfo;
  const std::string& id = online.gameDataUploadId.empty() ? online.GetUserId() : online.gameDataUploadId;
  for (int tries = 0; tries < OnlineRecords::MAX_LOAD_RETRIES && !answer->serverGameData; ++tries) {
    Awaited<std::shared_ptr<GameData>> found;
    game_.records.LoadGameDataBootstrap(id, [take = found.Taker()](auto city, bool) { take(city); });
    co_await found.Within(OnlineRecords::LONGEST_ANSWER);
    if (!found.Get()) co_return;
    answer->serverGameData = *found.Get();
  }
}

void SaveConflicts::DoOverwrite(const UserInfo& onlineUserInfo, std::shared_ptr<GameData> onlineGameData) {
  // What he has ordered here may still be to come, as it was on sale.
  for (auto& [order, contents] : CurrentGame::gameData->orderedContents)
    onlineGameData->orderedContents[order] = contents;
  CurrentGame::gameData = std::move(onlineGameData);
  RemoteConfiguration::ShareSwitches();
  CurrentGame::User()->Initialize(onlineUserInfo);
  GameFSM::RequireSaveAfterInit = isUntouched = true;
  QevOnlineManager::owesCity = false;
  if (QevResourcesManager* resources = QevResourcesManager::Instance)
    resources->OverwriteResources(CurrentGame::gameData);
}

bool SaveConflicts::IsAsking() {
  auto windows = World::Get().FindAll<SaveGameConflictWindow>();
  return std::any_of(windows.begin(), windows.end(), [](auto* window) { return window->IsSeen(); });
}
void SaveConflicts::CloseConflictWindows() {
  for (SaveGameConflictWindow* window : World::Get().FindAll<SaveGameConflictWindow>()) window->Close(false);
}
