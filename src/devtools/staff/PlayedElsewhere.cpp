/*
 * Moves the running game into a data folder of its own and back, for a player's city or the
 * preview server. Go and GoHome both start Leave, which saves, waits and restarts the game; MoveTo
 * changes the folder in between, when the old game is over. The home path in the other folder's
 * preferences tells that the game is elsewhere and where it returns to. Borrowed keeps the records
 * as they were taken: it has to be filled before Go writes the city, and GoHome empties it at the
 * end.
 */
#include "devtools/staff/PlayedElsewhere.h"

#include <filesystem>

#include "data/player/DeveloperMode.h"
#include "data/player/UserLocalData.h"
#include "data/storage/GameFile.h"
#include "data/storage/SaveGameManager.h"
#include "devtools/DeveloperScene.h"
#include "devtools/ThePlayer.h"
#include "devtools/staff/MaintenanceV2.h"
#include "devtools/staff/OnlineInitForMaintenanceState.h"
#include "devtools/staff/StaffDesk.h"
#include "engine/base/log.h"
#include "engine/files/background.h"
#include "engine/files/files.h"
#include "engine/files/preferences.h"
#include "flow/GameFSM.h"
#include "online/QevOnlineManager.h"
#include "online/WhoPlays.h"

namespace {
constexpr const char* HOME_KEY = "HomeFolder";
constexpr double LONGEST_SAVE = 10;  // seconds

// As they were when the city was taken.
PlayerRecords& Borrowed() {
  static PlayerRecords records;
  return records;
}

RoutineHandle leaving;  // the game that runs, once it is known where to

void MustBeFree() {
  ThePlayer::Game();
  GameFSM& flow = *GameFSM::Instance;
  const FSM::FSMState* state = flow.fsm->GetCurrentState();
  bool isThere = state == &flow.cityState || state == &flow.developerSceneState;
  if (!isThere || CurrentGame::isSpectator || leaving || flow.startUp.InitBoostrapRunning())
    throw Cheats::Fault{"go home first: this ends the game that runs"};
}

// Nothing of the old game runs any more. The folder's game begins, as somebody whom the server does not know yet.
void MoveTo(const std::string& folder, bool preview) {
  // What still runs in the background and the preferences not yet written belong to the old
  // folder, so both are finished before SetDataFolder changes where files go.
  Background::WaitForAll();
  Preferences::Flush();
  Files::SetDataFolder(folder);
  WhoPlays::SignOut();
  StaffDesk::ServerHere().UsePreview(preview);
}

// A coroutine, so it takes its parameters by value: references would point to what the caller has
// given up by the time the wait is over.
Routine Leave(std::string nextScene, std::function<void()> between) {
  SaveGameManager::Instance->ForceLocalSave();
  Wait isSaved =
      Until([] { return !SaveGameManager::Instance || !SaveGameManager::Instance->IsSaving(); }, LONGEST_SAVE);
  co_await isSaved;
  GameFSM::Instance->startUp.RestartGame(nextScene, std::move(between));
}

// What the desk of home is set to holds there too.
void Go(const std::string& name, std::function<void(const std::string& folder)> fill, bool preview) {
  if (PlayedElsewhere::IsElsewhere()) throw Cheats::Fault{"come home from where you are first"};
  MustBeFree();
  if (!fill) Borrowed() = {};  // of a city that could not be taken: its player still waits
  std::string home = Files::DataFolder(), folder = home + "/" + name;
  // With fill a player's city is taken and its folder begins empty; without it the preview folder
  // is kept, so a later visit finds what the last one left.
  if (fill) {
    std::error_code failed;
    std::filesystem::remove_all(folder, failed);
    fill(folder);
  }
  std::map<std::string, int> settings;
  // Read now, because the callback below runs after MoveTo, when other preferences are in use. A
  // key that isn't set is not carried over, rather than being written as some default.
  for (const char* key : {StaffDesk::WRITE_KEY, StaffDesk::SERVER_KEY})
    if (Preferences::Has(key)) settings[key] = Preferences::GetInt(key);
  leaving = GameFSM::Instance->StartTask(Leave(fill ? DeveloperScene::NAME : "", [=] {
    MoveTo(folder, preview);
    Preferences::SetText(HOME_KEY, home);
    for (auto& [key, value] : settings) Preferences::SetInt(key, value);
    if (fill) Preferences::SetText(QevOnlineManager::MAINTENANCE_ID_KEY, Borrowed().id);
  }));
}

// The player's game, with this device's settings.
void WriteGame(const std::string& folder) {
  // Copied through its serialized form, so that the changes below don't touch the record that the
  // running game still uses and saves.
  auto device = QevSerializator<UserLocalData>::Deserialize(
      QevSerializator<UserLocalData>::Serialize(*CurrentGame::userSaveGame));
  device->user = Borrowed().profile;
  device->localNotifications = false;
  device->androidNotificationsId.clear();
  device->banInfo.reset();
  std::string error, game = QevSerializator<GameData>::Serialize(*Borrowed().game);
  if (!Files::MakeFolder(folder) ||
      !Files::Write(folder + "/" + std::filesystem::path(GameFile::Path()).filename().string(),
                    GameFile::Join(game, QevSerializator<UserLocalData>::Serialize(*device)), &error))
    throw Cheats::Fault{"his city can't be kept here: " + error};
}

// Home is read before leaving, while the preferences that hold it are still in use. Borrowed is
// emptied after then has run, because EndMaintenance still asks it for mayChange.
void GoHome(std::function<void()> then) {
  std::string home = Preferences::GetText(HOME_KEY);
  leaving = GameFSM::Instance->StartTask(Leave("Splash", [home, then = std::move(then)] {
    MoveTo(home, false);
    if (then) then();
    Borrowed() = {};
  }));
}

// The next start is at home, where nobody waits any more.
void EndMaintenance() {
  GoHome([] {
    // Whoever only looks may have come while another player was locked, since DoMaintenance lets
    // him; that player's key has to stay.
    if (Borrowed().mayChange) Preferences::Delete(StaffDesk::LOCKED_KEY);
    Preferences::Flush();
    if (DeveloperMode::EndProgram()) DeveloperMode::EndProgram()();
  });
}
}  // namespace

bool PlayedElsewhere::IsElsewhere() { return Preferences::Has(HOME_KEY); }

void PlayedElsewhere::DoMaintenance(const std::string& playerId, bool mayChange) {
  if (IsElsewhere()) throw Cheats::Fault{"come home from where you are first"};
  if (OnlineInitForMaintenanceState::IsRunning()) throw Cheats::Fault{"a city is on its way already"};
  MustBeFree();
  // Without a stored key the default is the player asked for, so the test passes. With A stored, A
  // may be taken again for changes, but B only to be looked at.
  std::string locked = Preferences::GetText(StaffDesk::LOCKED_KEY, playerId);
  if (mayChange && locked != playerId) throw Cheats::Fault{"let the player in who still waits: " + locked};
  auto start = std::make_shared<OnlineInitForMaintenanceState>();
  start->userId = playerId;
  start->mayChange = mayChange;
  // Runs when the records have arrived. Borrowed has to be complete before Go, which calls
  // WriteGame at once, and mayChange is set after the assignment, which would overwrite it.
  start->then = [mayChange](PlayerRecords records) {
    MaintenanceV2::SetLastUser(records.id);
    Borrowed() = std::move(records);
    Borrowed().mayChange = mayChange;
    Go("PlayersCity", WriteGame, false);
  };
  start->Enter();
}

// Each way that succeeds ends in EndMaintenance; a failed request is only logged, and the staff
// stays in the city. Whoever only looks leaves without a request, and if nothing has been sent,
// leaving the city as it was just lifts the lock.
void PlayedElsewhere::MaintenanceOnlineLogout(bool givesBack) {
  std::string player = QevOnlineManager::userMaintenanceID;
  if (player.empty() || player != Borrowed().id) throw Cheats::Fault{"User is not in maintenance"};
  if (!Borrowed().mayChange) return EndMaintenance();
  auto fails = [](const char* what) { return [what] { Log::Error("{0}: False", what); }; };
  auto letHimIn = [=] { PlayerRecords::SetMaintenance(player, false, EndMaintenance, fails("SetMaintenanceMode")); };
  if (!givesBack && !Borrowed().MayHaveArrived()) return letHimIn();
  if (!givesBack) {  // what he may have got goes again, unless he has played since
    auto takeBack = [=](const PlayerRecords& now) {
      if (!Borrowed().onServer->MayBe(now.onServer->First())) return letHimIn();
      PlayerRecords(Borrowed())
          .Replace(Borrowed(), {.letsHimIn = true}, EndMaintenance, fails("Failed to upload user info"));
    };
    return PlayerRecords::Read(player, takeBack, fails("AdminGetGameData"));
  }
  // Only pointers are copied here, but both are replaced below, so Borrowed still holds what was
  // taken and Replace can send it along as the old state.
  PlayerRecords changed = Borrowed();
  MustBeFree();
  SaveGameManager::RefreshCachedData();
  changed.game = QevSerializator<GameData>::Deserialize(SaveGameManager::PrepareGameData());
  changed.profile = CurrentGame::userSaveGame->user;
  changed.Replace(Borrowed(), {.letsHimIn = true}, EndMaintenance, fails("Failed to upload user info"));
}

void PlayedElsewhere::PlayPreview() { Go("Preview", nullptr, true); }

void PlayedElsewhere::ComeHome() {
  if (!IsElsewhere()) throw Cheats::Fault{"you are at home"};
  GoHome(nullptr);
}

std::vector<Panel::Row> PlayedElsewhere::Rows() {
  if (!IsElsewhere()) return {};
  if (!QevOnlineManager::performingMaintenance)
    return {{"You play on the preview server", {}, {{"Come home", ComeHome}}}};
  bool mayChange = Borrowed().mayChange;
  Panel::Row row{"You play the city of " + (Borrowed().profile ? Borrowed().profile->customUsername : "a player"),
                 [mayChange] { return std::string(mayChange ? "he has to wait" : "you only look"); }};
  if (mayChange) row.buttons = {{"Give it back", [] { MaintenanceOnlineLogout(true); }}};
  row.buttons.push_back({"Leave it as it was", [] { MaintenanceOnlineLogout(false); }});
  return {row};
}
