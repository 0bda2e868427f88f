/*
 * Lets the staff open a player's city on their own device and give it back. Opening checks the
 * connection, logs in, asks for the staff account and then replaces CurrentGame with the
 * downloaded city; with write access the player is marked as under maintenance first. Failures go
 * through Fail, whose initFailed is how the routines tell each other to stop. Logging out uploads
 * the city and releases the player if writing is enabled, and then sends the game to the
 * background.
 */
#include "flow/states/OnlineInitForMaintenanceState.h"

#include "core/InternetConnectionChecker.h"
#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "data/player/UserLocalData.h"
#include "data/resources/QevResourcesManager.h"
#include "data/storage/SaveGameManager.h"
#include "engine/base/log.h"
#include "flow/GameFSM.h"
#include "online/QevOnlineManager.h"
#include "services/Backend.h"
#include "services/Device.h"
#include "services/Services.h"
#include "services/backend/StaffRequests.h"

namespace {
constexpr double LONGEST_STAFF_ANSWER = 10;  // seconds

// What the server answers; that nothing came when it takes too long.
template <class Request>
struct Asked {
  using Result = BackendResult<typename Request::Answer>;
  // Shared with the callback, so that an answer still has a place to go after the wait has run out
  // or the routine was stopped. An empty optional means that nothing has come yet.
  std::shared_ptr<std::optional<Result>> result = std::make_shared<std::optional<Result>>();
  explicit Asked(const Request& request) {
    Services::Get().backend.Ask(request, [kept = result](const Result& answer) { *kept = answer; });
  }
  Wait Answered() const {
    return Until([kept = result] { return kept->has_value(); }, LONGEST_STAFF_ANSWER);
  }
  bool IsSuccess() const { return *result && (*result)->IsSuccess(); }
  // Call it after IsSuccess has said yes, as there has to be a result to read from.
  const typename Request::Answer& Answer() const { return (*result)->answer; }
  std::string Fault() const { return *result ? (*result)->error.message : "No answer"; }
};
}  // namespace

void OnlineInitForMaintenanceState::Enter(const FSMParameters& given) {
  CommonInitializationState::Enter(given);
  initFailed = initSuccess = false;
  initFailedMessage.clear();
  if (InternetConnectionChecker* probe = InternetConnectionChecker::Instance) probe->ForceCheck();
  running_ = myOwner->StartTask(MaintenanceOnlineInitialization(given.Get<Entry>()));
}

void OnlineInitForMaintenanceState::Interrupt() {
  CommonInitializationState::Interrupt();
  running_.Stop();
}

void OnlineInitForMaintenanceState::Fail(const std::string& message) {
  Log::Error("[ERROR] {0}", message);
  initFailedMessage = message;
  initFailed = true;
}

// Takes the entry by value, because a coroutine keeps its own copy of such a parameter; a
// reference could outlive what Enter passed in.
Routine OnlineInitForMaintenanceState::MaintenanceOnlineInitialization(Entry wish) {
  // A missing checker counts as done. The extra second lets a probe that takes its full time end
  // by itself before this wait gives up.
  co_await Until(
      [] {
        InternetConnectionChecker* probe = InternetConnectionChecker::Instance;
        return !probe || !probe->DoingCheck();
      },
      InternetConnectionChecker::LONGEST_PROBE + 1);
  if (!QevOnlineManager::Instance || !QevOnlineManager::InternetAvailable()) {
    Fail("Couldn't initialize online because there isn't internet available");
    co_return;
  }
  Log::Info("[MaintenanceInit] 1 - Internet connection checked");
  // Whether this device is the staff's is the server's to say.
  Asked login(LoginWithCustomID{Services::Get().device.GetFacts().uniqueId, false});
  Wait loginComes = login.Answered();
  co_await loginComes;
  // A failed login goes on with an empty id, so that the answer to this one request decides
  // whether the way continues.
  Asked staff(GetPlayerAccount{login.IsSuccess() ? login.Answer().playerId : ""});
  Wait staffComes = staff.Answered();
  co_await staffComes;
  if (!staff.IsSuccess()) {
    Fail(staff.Fault());
    co_return;
  }
  Log::Info("[MaintenanceInit] 3 - Authenticated as admin success");
  if (!wish.userId.empty()) co_await OpenCity(wish.userId);
  // OpenCity has no result to return, so its failure is read from initFailed. Neither success nor
  // a restart follows then.
  if (initFailed) co_return;
  initSuccess = true;
  if (!wish.sceneToLoad.empty()) myOwner->RestartGame(wish.sceneToLoad);
}

Routine OnlineInitForMaintenanceState::OpenCity(std::string player) {
  Asked account(GetPlayerAccount{player});
  Wait accountComes = account.Answered();
  co_await accountComes;
  if (!account.IsSuccess() || account.Answer().name.empty()) {
    Fail(account.IsSuccess() ? "The retrieved username is null" : "Error retrieving user name: " + account.Fault());
    co_return;
  }
  PlayerStanding standing = account.Answer().standing;
  Log::Info("[MaintenanceInit] 5 - Last time user connected: {0}", account.Answer().lastLogin.ToIso());
  // The mark is set before the city is fetched, so the copy is taken while the player is already
  // under maintenance. Viewing alone leaves his standing untouched.
  if (QevOnlineManager::maintenanceWriteEnabled) {
    // One flag is changed in the standing that the server sent, and the whole is sent back, which
    // keeps its other values.
    standing.maintenance = true;
    Asked kept(SetPlayerStanding{player, standing});
    Wait keptComes = kept.Answered();
    co_await keptComes;
    if (!kept.IsSuccess()) {
      Fail("SetMaintenanceMode: " + kept.Fault());
      co_return;
    }
    Log::Info("[MaintenanceInit] 6 - User put into maintenance mode!");
  } else {
    Log::Info("[MaintenanceInit] 6 - Viewing user in read-only mode!");
  }
  // Answers are counted apart from what they bring, because a download may answer with null. The
  // wait then ends at 2 answers instead of running to its limit, and the check after it finds what
  // is lacking.
  struct Found {
    std::shared_ptr<GameData> game;
    std::shared_ptr<UserInfo> user;
    int answers = 0;
  };
  auto found = std::make_shared<Found>();
  SaveGameManager& saves = *SaveGameManager::Instance;
  saves.DownloadByUploadId(player, [found](std::shared_ptr<GameData> game) { found->game = game, ++found->answers; });
  QevOnlineManager::Instance->DownloadUserInfo(
      [found](std::shared_ptr<UserInfo> user) { found->user = user, ++found->answers; }, player);
  Wait bothCome = Until([found] { return found->answers == 2; }, LONGEST_STAFF_ANSWER);
  co_await bothCome;
  if (!found->game || !found->user) {
    Fail("AdminGetGameData: Failed!");
    co_return;
  }
  // Has to run while CurrentGame still holds that city, which is replaced just below.
  saves.SaveMaintenanceBackup("BeforeMaintenance_");  // the city that this device had
  QevOnlineManager::performingMaintenance = true;
  QevOnlineManager::userMaintenanceID = player;
  CurrentGame::gameData = found->game;
  // New settings are made here, so that those of this device's own player don't end up with the
  // other city.
  CurrentGame::userSaveGame = std::make_shared<UserLocalData>();
  CurrentGame::userSaveGame->user = found->user;
  if (QevResourcesManager* resources = QevResourcesManager::Instance) resources->OverwriteResources(found->game);
  Log::Info("[MaintenanceInit] 7 - GameData downloaded!");
  saves.ForceLocalSave();
  // The start-up loads its city from the saved game, so the writing gets up to 10 seconds to end
  // before a restart can follow.
  co_await Until([] { return !SaveGameManager::Instance || !SaveGameManager::Instance->IsSaving(); }, 10);
}

// Gives the city back in a fixed order: save it here, upload it, then release the player. A failed
// upload ends the routine before the release, so he stays under maintenance instead of going on
// with the old city. Without write access there is nothing to return, and the game just goes to
// the background.
Routine OnlineInitForMaintenanceState::MaintenanceOnlineLogout() {
  std::string player = QevOnlineManager::userMaintenanceID;
  if (player.empty()) {
    Log::Error("User is not in maintenance");
    co_return;
  }
  if (QevOnlineManager::maintenanceWriteEnabled) {
    auto kept = std::make_shared<std::optional<bool>>();
    SaveGameManager& saves = *SaveGameManager::Instance;
    saves.ForceLocalSave();
    co_await Until([] { return !SaveGameManager::Instance || !SaveGameManager::Instance->IsSaving(); }, 10);
    auto game = std::make_shared<const std::string>(saves.PrepareGameData());
    QevOnlineManager::Instance->UploadSaveGame(game, true, player, [kept](bool works) { *kept = works; });
    Wait isKept = Until([kept] { return kept->has_value(); }, LONGEST_STAFF_ANSWER);
    co_await isKept;
    // No answer in time counts as a failed upload.
    if (!kept->value_or(false)) {
      Log::Error("Failed to upload user info: {0}", kept->value_or(false));
      co_return;
    }
    Asked account(GetPlayerAccount{player});
    Wait accountComes = account.Answered();
    co_await accountComes;
    PlayerStanding standing = account.IsSuccess() ? account.Answer().standing : PlayerStanding{};
    standing.maintenance = false;
    standing.takeOnline = true;  // the mended city replaces the one on his device
    Asked released(SetPlayerStanding{player, standing});
    Wait releasedComes = released.Answered();
    if (account.IsSuccess()) co_await releasedComes;
    if (!released.IsSuccess()) {
      Log::Error("SetMaintenanceMode: {0}", released.Fault());
      co_return;
    }
  }
  Services::Get().device.MoveToBackground();
}
