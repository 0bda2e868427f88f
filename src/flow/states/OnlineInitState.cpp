#include "flow/states/OnlineInitState.h"

#include "core/InternetConnectionChecker.h"
#include "core/TimeManager.h"
#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "data/player/UserLocalData.h"
#include "data/storage/SaveGameManager.h"
#include "engine/base/log.h"
#include "flow/GameFSM.h"
#include "online/PlayFabCore.h"
#include "online/QevOnlineManager.h"
#include "services/Backend.h"
#include "services/Services.h"
#include "services/backend/PlayerRequests.h"

namespace {
constexpr double LONGEST_LOGIN = 8;  // seconds
constexpr double LONGEST_SAVE = 10;

AuthenticateRequest& Login() { return PlayFabCore::Instance->authRequest; }
}  // namespace

void OnlineInitState::Enter(const FSMParameters& given) {
  CommonInitializationState::Enter(given);
  Log::Info("[OnlineInit] - Enter");
  isCityReplaced_ = false;
  running_ = myOwner->StartTask(OnlineInitialization());
}

void OnlineInitState::Exit(FSMState* nextState) {
  CommonInitializationState::Exit(nextState);
  SaveConflicts::CloseConflictWindows();
}

void OnlineInitState::Interrupt() {
  CommonInitializationState::Interrupt();
  running_.Stop();
}

void OnlineInitState::Finish() {
  for (int i = 0; i < PROGRESS_STEPS; ++i) myOwner->IncreaseInitializationStep(false);
  Report(!isCityReplaced_, isCityReplaced_);
}

Routine OnlineInitState::OnlineInitialization() {
  if (PlayFabCore::Instance && QevOnlineManager::Instance && QevOnlineManager::Instance->onlineActivated) {
    co_await CheckInternetConnection();
    if (internetAvailable) co_await Authenticate();
    if (Login().LoginSucceded) TakeStanding();
    if (Login().LoginSucceded && !Login().Maintenance && !Login().Banned) co_await ChooseCity();
  } else {
    Log::Warning("[WARNING] Couldn't initialize online because QevOnlineManager isn't activated");
    co_await NextFrame();
  }
  Finish();
}

// A question that is on its way already is not asked again.
Routine OnlineInitState::CheckInternetConnection() {
  Login() = {};
  InternetConnectionChecker* probe = InternetConnectionChecker::Instance;
  if (probe && !probe->InternetAvailable() && !probe->DoingCheck()) probe->ForceCheck();
  co_await Until(
      [] {
        InternetConnectionChecker* probe = InternetConnectionChecker::Instance;
        return !probe || !probe->DoingCheck();
      },
      InternetConnectionChecker::LONGEST_PROBE + 1);
  internetAvailable = QevOnlineManager::InternetAvailable();
  if (internetAvailable)
    Log::Info("[OnlineInit] 1 - Internet connection checked");
  else
    Log::Warning("[WARNING] Couldn't initialize online because there isn't internet available");
}

Routine OnlineInitState::Authenticate() {
  Log::Info("Try Login with Device");
  // An answer that comes too late is nobody's any more.
  auto answer = std::make_shared<AuthenticateRequest>();
  QevOnlineManager::Instance->AuthenticateWithDevice([answer](const AuthenticateRequest& login) { *answer = login; });
  Wait answered = Until([answer] { return answer->LoginFinished; }, LONGEST_LOGIN);
  co_await answered;
  Login() = *answer;
  Log::Info("[OnlineInit] 7 - Login finished. Succeded: {0} New User: {1} User Switched: {2}", answer->LoginSucceded,
            answer->NewUser, answer->UserSwitched);
  if (TimeManager::Instance) TimeManager::Instance->Initialize();
}

Routine OnlineInitState::ChooseCity() {
  auto answer = std::make_shared<PlayerDataRequest>();
  co_await myOwner->GetDataFromUser(answer);
  PlayFabCore::Instance->_alreadyChecked = answer->saveGameConflictSolved;
  if (!answer->saveGameConflictSolved) co_return;
  if (answer->userWantToOverrideLocalDataWithOnlineData) {
    SaveConflicts::DoOverwrite(*answer->serverUserInfo, answer->serverGameData);
    if (Login().ForceDataCheck) Services::Get().backend.Ask(OnlineCityTaken{});
    isCityReplaced_ = true;
  }
  TakeRecord();
  if (!isCityReplaced_) co_return;
  SaveGameManager::Instance->ForceLocalSave();
  co_await Until([] { return !SaveGameManager::Instance || !SaveGameManager::Instance->IsSaving(); }, LONGEST_SAVE);
}

// Whether the server lets the player in; the next step acts on it.
void OnlineInitState::TakeStanding() {
  UserLocalData& device = *CurrentGame::userSaveGame;
  device.user->maintenance = Login().Maintenance;
  device.user->banned = Login().Banned;
  device.banInfo.reset();
  if (!Login().Banned) return;
  device.banInfo = Login().banInfo ? *Login().banInfo : BanInfo{.banType = BanType::BAN_TYPE_UNDEFINED};
  device.banInfo->banned = true;
}

void OnlineInitState::TakeRecord() {
  CurrentGame::User()->SetUserId(Login().UserID);
  if (Login().NewUser) CurrentGame::gameData->m_createUserDate = Login().created;
}
