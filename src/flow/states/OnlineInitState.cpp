#include "flow/states/OnlineInitState.h"

#include "core/InternetConnectionChecker.h"
#include "core/TimeManager.h"
#include "core/texts/VeltrinLocalization.h"
#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "data/player/LiveData.h"
#include "data/player/UserLocalData.h"
#include "data/storage/SaveGameManager.h"
#include "engine/base/log.h"
#include "engine/world/awaited.h"
#include "engine/world/scenes.h"
#include "flow/GameFSM.h"
#include "flow/SceneOperations.h"
#include "online/FireBaseMessage.h"
#include "online/PlayFabCore.h"
#include "online/QevOnlineManager.h"
#include "online/Uploader.h"
#include "online/WhoPlays.h"
#include "rules/matches/CombatManager.h"
#include "services/Backend.h"
#include "services/Device.h"
#include "services/Services.h"
#include "services/SignIn.h"
#include "services/backend/PlayerRequests.h"
#include "windows/common/account/SyncWindow.h"
#include "windows/common/popups/BlockingWindows.h"
#include "windows/common/popups/TextWindows.h"

namespace {
constexpr double BEFORE_SIGN_IN = 6, BEFORE_OFFLINE = 1;  // seconds
constexpr double LONGEST_LOGIN = 8;
constexpr double LONGEST_SAVE = 10;

AuthenticateRequest& Login() { return PlayFabCore::Instance->authRequest; }
}  // namespace

void OnlineInitState::Enter(const FSMParameters& given) {
  CommonInitializationState::Enter(given);
  Log::Info("[OnlineInit] - Enter");
  way_ = Way::Offline;
  running_ = myOwner->StartTask(OnlineInitialization());
  OpenSyncWindowIfNeeded();
}

void OnlineInitState::Exit(FSMState* nextState) {
  CommonInitializationState::Exit(nextState);
  SaveConflicts::CloseConflictWindows();
}

// The splash shows its own progress, and nobody is covered while he fights.
void OnlineInitState::OpenSyncWindowIfNeeded() {
  bool isFighting = CombatManager::Instance && CombatManager::Instance->IsInCombat();
  if (Scenes::Active() != "Splash" && !SceneOperations::IsTransitionAcitve() && !isFighting)
    QevWindow::Of<SyncWindow>().Open("SYNC_WINDOW_TITLE", "SYNC_WINDOW_MSG");
}

void OnlineInitState::Interrupt() {
  CommonInitializationState::Interrupt();
  running_.Stop();
}

Routine OnlineInitState::OnlineInitialization() {
  if (PlayFabCore::Instance && QevOnlineManager::Instance && QevOnlineManager::Instance->onlineActivated) {
    co_await CheckInternetConnection();
    if (internetAvailable) myOwner->startUp.IncreaseInitializationStep(false);
    co_await Seconds(internetAvailable ? BEFORE_SIGN_IN : BEFORE_OFFLINE);
    co_await SignIn();
    if (way_ == Way::Offline && myOwner->account.EndChange(false)) co_await SignIn();
    // The server's time is known, the city chosen, and a new player written down.
    for (int i = 0; i < 3 && internetAvailable; ++i) myOwner->startUp.IncreaseInitializationStep(false);
  } else {
    Log::Warning("[WARNING] Couldn't initialize online because QevOnlineManager isn't activated");
    co_await NextFrame();
  }
  Report(way_ != Way::TakeOnline, way_ == Way::TakeOnline);
}

Routine OnlineInitState::SignIn() {
  co_await AskAgain();
  way_ = myOwner->conflicts.Choose(myOwner->account.IsChanging());
  if (way_ == Way::SaveOwnFirst) {
    co_await EnterCityOnDevice();
    way_ = myOwner->conflicts.Choose(true);
  }
  if (way_ != Way::Offline && way_ != Way::Wait) co_await ChooseCity();
}

// The account leads to another city though nobody is signing in with it: the player was asked and has not answered.
// What he has done here since then must be on the server before he leaves.
Routine OnlineInitState::EnterCityOnDevice() {
  SignInKind kind = *Login().account;
  auto& passedOver = PlayFabCore::Instance->accountPassedOver;
  passedOver = kind;
  co_await AskAgain();
  if (Login().UserID == CurrentGame::UserId()) co_return myOwner->account.AskAgain(kind);
  passedOver.reset();
  if (Login().LoginSucceded) co_await AskAgain();  // the device alone does not lead there
}

Routine OnlineInitState::AskAgain() {
  Login() = {};
  if (!QevOnlineManager::InternetAvailable()) co_return WhoPlays::StayForNow();
  co_await Authenticate();
  Login().LoginSucceded ? TakeStanding() : WhoPlays::SignOut();  // what comes too late counts no more
}

// A question that is on its way already is not asked again.
Routine OnlineInitState::CheckInternetConnection() {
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
  Awaited<AuthenticateRequest> answer;
  QevOnlineManager::Instance->DownloadRemoteConfiguration({});  // answered before the login
  QevOnlineManager::Instance->AuthenticateWithDevice({myOwner, answer.Taker()});
  co_await answer.Within(LONGEST_LOGIN);
  Login() = answer.Get().value_or(AuthenticateRequest());
  WhoPlays::Doubt();
  Log::Info("[OnlineInit] 7 - Login finished. Succeded: {0} New User: {1} User Switched: {2}", Login().LoginSucceded,
            Login().NewUser, Login().UserSwitched);
  if (TimeManager::Instance) TimeManager::Instance->Initialize();
}

Routine OnlineInitState::ChooseCity() {
  auto online = std::make_shared<PlayerDataRequest>();
  if (way_ != Way::Stay) {
    co_await myOwner->conflicts.OverwriteLocalWithOnlineDataCheck(way_, online);
    OpenSyncWindowIfNeeded();
    if (!online->saveGameConflictSolved) co_return void(way_ = Way::Offline);
  }
  myOwner->account.EndChange(true);
  if (online->userWantToOverrideLocalDataWithOnlineData) {
    way_ = Way::TakeOnline;
    co_await TakeOnlineCity(online);
  } else if (way_ == Way::AskForAccount) {  // he stays here, without the account
    Services::Get().signIn.End(*Login().account);
    co_await SignIn();
  } else {
    TakeRecord();
    AccountLink::ForgetSigningOut();
    WhoPlays::Settle(Login());
    if (PlayFabCore::Instance->enableAndroidPushNotifications) FireBaseMessage::Instance().Initialize();
  }
}

// What still belongs to the city that is left ends with the new start. It settles who plays.
Routine OnlineInitState::TakeOnlineCity(std::shared_ptr<PlayerDataRequest> online) {
  if (Login().ForceDataCheck) KeepOwnCity();
  SaveConflicts::DoOverwrite(*online->serverUserInfo, online->serverGameData);
  SaveGameManager::Instance->ToggleSaving(false);  // also on the device: the city that is left still stands there
  myOwner->startUp.DoRestartWhenReturnFromBackground();
  for (SignInKind kind : {SignInKind::Identity, SignInKind::Games})
    if (Login().UserSwitched && Login().account && kind != *Login().account)
      Services::Get().signIn.End(kind);  // it leads to the city that is left
  TakeRecord();
  SaveGameManager::Instance->ForceLocalSave();
  co_await Until([] { return !SaveGameManager::Instance || !SaveGameManager::Instance->IsSaving(); }, LONGEST_SAVE);
  if (SaveGameManager::Instance->IsSavingFailing()) co_await WaitForDevice();
  // Not before: whoever is killed on the way takes it again.
  AccountLink::ForgetSigningOut();
  if (Login().ForceDataCheck) Services::Get().backend.Ask(OnlineCityTaken{});
}

// A new start would find the city that was here before, and take the same one again, for ever.
Routine OnlineInitState::WaitForDevice() {
  SyncWindow::CloseAnywhere();
  SceneOperations::EndLoadingScreen();            // the gates of a new start would hide why
  QevWindow::Of<ErrorInfoWindow>().Close(false);  // it says the same, and could be put away
  QevWindow::Of<BlockPlayWindow>().Open(VeltrinLocalization::Get("SAVING_FAILS_TITLE"),
                                        VeltrinLocalization::Get("SAVING_FAILS_MSG"), false);
  while (SaveGameManager::Instance->IsSavingFailing()) co_await Seconds(1);
}

// The staff may have worked on an older one: his last steps can be given back to him.
void OnlineInitState::KeepOwnCity() {
  SaveGameManager::Instance->SaveMaintenanceBackup("BeforeMaintenance_");
  if (!Login().UserSwitched) SaveGameManager::Instance->snapshots.SendSnapshot(true);  // else it is not his
}

// Whether the server lets the player in; the next step acts on it.
void OnlineInitState::TakeStanding() {
  UserLocalData& device = *CurrentGame::userSaveGame;
  device.user->maintenance = Login().Maintenance;
  device.user->banned = Login().Banned;
  CurrentGame::liveData->quarantine = Login().Quarantined;
  device.banInfo.reset();
  if (!Login().Banned) return;
  device.banInfo = Login().banInfo ? *Login().banInfo : BanInfo{.banType = BanType::BAN_TYPE_UNDEFINED};
  device.banInfo->banned = true;
}

void OnlineInitState::TakeRecord() {
  UserInfo& user = *CurrentGame::User();
  user.SetUserId(Login().UserID);
  if (user.GetCountry().empty()) user.SetCountry(Services::Get().device.GetFacts().country);
  if (Login().NewUser) {
    CurrentGame::gameData->m_createUserDate = Login().created;
    GameFSM::RequireSaveAfterInit = true;  // the first upload
  }
  // Whoever changes between devices finds his last steps on the other one.
  bool hasDeviceChanged = !Login().uploader.empty() && Login().uploader != Uploader::ThisDevice();
  SaveGameManager::Instance->uploads.RefreshSaveThreshold(hasDeviceChanged);
}
