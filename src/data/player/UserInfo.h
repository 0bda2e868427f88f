#pragma once
#include "engine/base/date.h"

struct MultiplayerEventData;

// The player's public profile.
struct UserInfo {
  static constexpr const char* UNKNOWN_DEVICE_KEYWROD = "<unknown>";
  static constexpr const char* DEFAULT_USER_NAME = "Unnamed";
  static constexpr const char* DEVICE_NAME_WHEN_MAINTENANCE = "Staff.";

  // One multiplayer event that the player takes part in.
  struct MultiplayerEvent {
    std::string eventId;
    DateTime lastSyncDate;  // when its data was last stored for upload
    DESCRIBED(MultiplayerEvent)
  };

  std::string userID;
  std::string customUsername = DEFAULT_USER_NAME;
  bool useFB = false;
  int playerPower = 0;
  int xp = 0;
  int lvl = 0;
  int fame = 0;
  int prestige = 0;  // fame carried over from earlier seasons
  std::string cityURL;
  int division = 0;
  std::string country;
  std::string deviceName;
  std::string nationality = "Unknown";
  DateTime lastTimeWriteOnlineUtc;
  DateTime lastTimeWriteLocalUtc;
  bool hasEverBeenUploaded = false;
  bool hasEverBeenSaved = false;
  bool forceMaintenanceUpdate = false;  // the staff wants the online save to replace the local one
  bool maintenance = false;
  bool banned = false;
  int compatibilityVersion = 0;
  std::string gameDataUploadId;
  std::string gameVersion;
  int seasonIndex = -1;  // the last season whose change was processed
  int multiplayerAttackSeasonIndex = 0;
  std::string gladiatorNames;
  OrderedMap<std::string, MultiplayerEvent> multiplayerEvents;

  void Initialize(const UserInfo& other) { *this = other; }
  void ResetForOnline();  // his city begins anew
  void OnLoad() {}
  void OnSave() {}

  const std::string& GetUserId() const { return userID; }
  void SetUserId(const std::string& id);  // an empty one changes nothing
  const std::string& GetUserName() const { return customUsername; }
  void SetUserName(const std::string& name) { customUsername = name; }
  const std::string& GetCountry() const { return country; }
  void SetCountry(const std::string& name) { country = name; }
  const std::string& GetDeviceName() const { return deviceName; }
  void SetDeviceName(const std::string& name) { deviceName = name; }
  void RefreshDeviceName(bool staffMaintenance);
  int GetCompatibilityVersion() const { return compatibilityVersion; }
  void SetCompatibilityVersion(int version) { compatibilityVersion = version; }
  void UpdateGameVersion();
  bool IsUnderMaintenance() const { return maintenance; }
  bool IsBanned() const { return banned; }

  int GetFame() const { return fame; }
  int GetXp() const { return xp; }
  int GetLevel() const { return lvl; }
  int GetPlayerPower() const { return playerPower; }
  int GetPrestige() const { return prestige; }
  int GetDivision() const { return division; }
  void SetDivision(int value) { division = value; }
  void AddXp(int value, bool levelUp = false);
  int AddFame(int value);  // the new fame, never below 0
  void OverrideFame(int value) { fame = std::max(0, value); }
  void OverridePrestige(int value) { prestige = std::max(0, value); }
  void OverrideXp(int value) { xp = value; }
  void OverrideLevel(int value) { lvl = value; }
  void OverridePlayerPower(int value) { playerPower = value; }

  DateTime GetLastTimeWriteOnlineUtc() const { return lastTimeWriteOnlineUtc; }
  DateTime GetLastTimeWriteLocalUtc() const { return lastTimeWriteLocalUtc; }
  void SetLastTimeWriteOnlineUtc(DateTime date);
  void SetLastTimeWriteLocalUtc(DateTime date);
  bool GetHasEverBeenUploaded() const;
  bool GetHasEverBeenSaved() const;

  // True when the season has changed. In the top division fame above the cap becomes prestige.
  bool CheckSeasonChangeOperations(int topDivision, int serverSeasonIndex, int fameCap);

  OrderedMap<std::string, MultiplayerEvent>& GetMultiplayerEvents() { return multiplayerEvents; }
  void CreateMultiplayerEventIfNeeded(const MultiplayerEventData* data);
  void UpdateMultiplayerEventSyncData(const std::string& eventId, DateTime syncDate);
  bool IsTakingPartInEvent(const std::string& eventId) const { return multiplayerEvents.contains(eventId); }
  DESCRIBED(UserInfo)
};
