/*
 * Fetches a player's records for the staff in a chain of requests: the account first, then
 * maintenance mode if the player is to be kept out, then the records, which go to `then`. Each
 * step starts in the answer to the one before. The callbacks hold the object, so it lives while an
 * answer is awaited, and it must belong to a shared_ptr before Enter is called. The outcome is
 * static and tells of the latest run.
 */
#include "devtools/staff/OnlineInitForMaintenanceState.h"

#include "devtools/staff/StaffDesk.h"
#include "engine/base/log.h"
#include "engine/files/preferences.h"
#include "online/QevOnlineManager.h"
#include "services/backend/StaffRequests.h"

// For an answer that does not come, or says no.
std::function<void()> OnlineInitForMaintenanceState::Fails(const std::string& message) {
  // Gives back a function to be called on failure. Where the failure is already known, the second
  // pair of parentheses calls it at once.
  return [message] {
    Log::Error("[ERROR] {0}", message);
    initFailed = true;
    initFailedMessage = message;
    StaffDesk::Tell(message);
  };
}

void OnlineInitForMaintenanceState::Enter() {
  latest_ = weak_from_this();
  initSuccess = initFailed = false;
  initFailedMessage.clear();
  if (!QevOnlineManager::InternetAvailable())
    return Fails("Couldn't initialize online because there isn't internet available")();
  Log::Info("[MaintenanceInit] 1 - Internet connection checked");
  Log::Info("[MaintenanceInit] 2 - Online service available");
  if (!StaffDesk::Get().IsSignedIn()) throw Cheats::Fault{"sign in first"};
  Log::Info("[MaintenanceInit] 3 - Authenticated as admin success");
  auto read = [self = shared_from_this()](const GetPlayerAccount::Answer& account) {
    if (account.name.empty()) return self->Fails("The retrieved username is null")();
    self->GetLastSeen(account.name, account.lastLogin);
  };
  StaffDesk::Get().Ask(GetPlayerAccount{userId}, read, Fails("Error retrieving user name: False"));
}

void OnlineInitForMaintenanceState::GetLastSeen(const std::string& name, DateTime lastSeen) {
  Log::Info("[MaintenanceInit] 4 - Username for player: {0} retrieved: {1}", userId, name);
  Log::Info("[MaintenanceInit] 5 - Last time user connected: {0}", lastSeen.ToIso());
  if (!mayChange) {
    Log::Info("[MaintenanceInit] 6 - Viewing user in read-only mode!");
    return AdminGetGameData();
  }
  // Somebody else's city may have been asked for before this answer came.
  std::string locked = Preferences::GetText(StaffDesk::LOCKED_KEY, userId);
  // Without a noted player the fallback is this userId, so only somebody else's id stops the run
  // here.
  if (locked != userId) return Fails("let the player in who still waits: " + locked)();
  auto isKeptOut = [self = shared_from_this()] {
    Log::Info("[MaintenanceInit] 6 - User put into maintenance mode!");
    self->AdminGetGameData();
  };
  // Noted and flushed before the request goes out, so the id is kept even if the game ends before
  // the answer. Fails does not remove it.
  Preferences::SetText(StaffDesk::LOCKED_KEY, userId);
  Preferences::Flush();
  PlayerRecords::SetMaintenance(userId, true, isKeptOut, Fails("SetMaintenanceMode: False"));
}

void OnlineInitForMaintenanceState::AdminGetGameData() {
  auto take = [self = shared_from_this()](PlayerRecords records) {
    if (!records.HasCity()) return self->Fails("AdminGetGameData: Failed!")();
    Log::Info("[MaintenanceInit] 7 - GameData downloaded!");
    initSuccess = true;
    // The flag is set first, so `then` already finds the run successful.
    self->then(std::move(records));
  };
  PlayerRecords::Read(userId, take, Fails("AdminGetGameData: Failed!"));
}
