/*
 * Describes the profile's fields and holds the changes to it that need more than a plain
 * assignment. Device name and versions are copied from Services and CurrentGame, so they are only
 * as fresh as the last refresh. A new season can move fame into prestige, through overrides that
 * keep both at 0 or above. Each write date is set together with a flag, and either of the two can
 * prove that a write took place.
 */
#include "data/player/UserInfo.h"

#include "data/player/CurrentGame.h"
#include "data/pvp_events/MultiplayerEventData.h"
#include "engine/base/log.h"
#include "services/Device.h"
#include "services/Services.h"

DESCRIBE(UserInfo::MultiplayerEvent) {
  type.Name("UserInfo.MultiplayerEvent");
  FIELDS(eventId, lastSyncDate);
}

DESCRIBE(UserInfo) {
  FIELDS(userID, customUsername, useFB, playerPower, xp, lvl, fame, prestige, cityURL, division, country, deviceName,
         nationality, lastTimeWriteOnlineUtc, lastTimeWriteLocalUtc, hasEverBeenUploaded, hasEverBeenSaved,
         forceMaintenanceUpdate, maintenance, banned, compatibilityVersion, gameDataUploadId, gameVersion, seasonIndex,
         multiplayerAttackSeasonIndex, gladiatorNames, multiplayerEvents);
  type.FieldAs("Username", &UserInfo::customUsername);  // for other readers
  type.NoneWhenEmpty({"cityURL", "country", "deviceName", "gameVersion", "gladiatorNames"});
}

// The id, season index, write dates and events stay as they are.
void UserInfo::ResetForOnline() {
  playerPower = xp = lvl = fame = prestige = division = 0;
  customUsername = DEFAULT_USER_NAME;
}

void UserInfo::SetUserId(const std::string& id) {
  if (!id.empty()) userID = id;
}

// Outside staff maintenance and without Services the earlier name stays.
void UserInfo::RefreshDeviceName(bool staffMaintenance) {
  if (staffMaintenance) {
    deviceName = DEVICE_NAME_WHEN_MAINTENANCE;
  } else if (Services::Exist()) {
    const Device::Facts& facts = Services::Get().device.GetFacts();
    deviceName = "(" + facts.platform + ") " + (facts.name == UNKNOWN_DEVICE_KEYWROD ? facts.model : facts.name);
  }
}

void UserInfo::UpdateGameVersion() {
  if (compatibilityVersion != CurrentGame::compatibilityVersion)
    Log::Info("<color=white>Changing CompatibilityVersion in UserInfo from: {0} to : {1}</color>", compatibilityVersion,
              CurrentGame::compatibilityVersion);
  compatibilityVersion = CurrentGame::compatibilityVersion;
  gameVersion = CurrentGame::gameVersion;
}

// Adding as unsigned makes an overflow wrap instead of being undefined: 2147483647 plus 1 gives
// -2147483648.
void UserInfo::AddXp(int value, bool) { xp = int(uint32_t(xp) + uint32_t(value)); }

int UserInfo::AddFame(int value) {
  // The sum is made in 64 bits, so it cannot overflow before the clamp: 30 with -50 gives 0.
  fame = int(std::clamp<int64_t>(int64_t(fame) + value, 0, INT32_MAX));
  return fame;
}

void UserInfo::SetLastTimeWriteOnlineUtc(DateTime date) {
  Log::Info("Last write online: {0}", date.ToIso());
  hasEverBeenUploaded = true;
  lastTimeWriteOnlineUtc = date;
}

void UserInfo::SetLastTimeWriteLocalUtc(DateTime date) {
  Log::Info("Last write on this device: {0}", date.ToIso());
  hasEverBeenSaved = true;
  lastTimeWriteLocalUtc = date;
}

namespace {
// Older profiles have the date alone.
bool IsRealDate(DateTime date) { return date > DateTime().AddDays(10); }
}  // namespace

bool UserInfo::GetHasEverBeenUploaded() const { return hasEverBeenUploaded || IsRealDate(lastTimeWriteOnlineUtc); }

bool UserInfo::GetHasEverBeenSaved() const { return hasEverBeenSaved || IsRealDate(lastTimeWriteLocalUtc); }

bool UserInfo::CheckSeasonChangeOperations(int topDivision, int serverSeasonIndex, int fameCap) {
  if (serverSeasonIndex == -1) return false;
  Log::Info("[CheckSeasonChangeOperations] User Season Index: {0} Server Season Index: {1}", seasonIndex,
            serverSeasonIndex);
  if (serverSeasonIndex == seasonIndex) return false;
  Log::Info("Season has changed. seasonIndexChanged: {0} Current Division: {1} Max Division: {2}", true, division,
            topDivision);
  // A seasonIndex of -1 means that no season was processed yet, so the first one is recorded
  // without touching fame.
  if (division == topDivision && seasonIndex != -1) {
    Log::Info("User Fame is at max. Clamp to max value. From: {0} To: {1}", fame, fameCap);
    if (fame > fameCap) {
      // Prestige must come first, as it needs the uncut fame: fame 5200, cap 5000 and prestige 100
      // give prestige 300, then fame 5000.
      OverridePrestige(int(std::min<int64_t>(int64_t(prestige) + fame - fameCap, INT32_MAX)));
      OverrideFame(fameCap);
    }
  }
  seasonIndex = serverSeasonIndex;
  return true;
}

void UserInfo::CreateMultiplayerEventIfNeeded(const MultiplayerEventData* data) {
  // An event already known is left alone and so keeps its lastSyncDate.
  if (data && !multiplayerEvents.contains(data->eventId)) multiplayerEvents[data->eventId].eventId = data->eventId;
}

void UserInfo::UpdateMultiplayerEventSyncData(const std::string& eventId, DateTime syncDate) {
  // Without the check, operator[] would add an entry with an empty eventId, and the player would
  // count as taking part.
  if (IsTakingPartInEvent(eventId)) multiplayerEvents[eventId].lastSyncDate = syncDate;
}
