#pragma once
#include "data/player/PlayersOwn.h"
#include "engine/base/date.h"
#include "engine/base/event.h"

struct BelongingsRecords;
struct CityRecords;
struct ClanRecords;
struct GameData;
struct GameVars;
struct LiveData;
struct MultiplayerRecords;
struct ProgressRecords;
struct PurchaseRecords;
struct RosterRecords;
struct UserInfo;
struct UserLocalData;

// The records of the game that runs. The game's flow puts them here; whatever lies below it finds them here.
class CurrentGame {
 public:
  static inline PlayersOwn<std::shared_ptr<GameData>> gameData;
  static inline PlayersOwn<std::shared_ptr<UserLocalData>> userSaveGame;
  static inline PlayersOwn<std::shared_ptr<LiveData>> liveData;
  static inline PlayersOwn<std::shared_ptr<GameVars>> gameVars;

  // The parts of `gameData`, which must be there. Whoever needs one side of the game includes that part's header alone.
  static CityRecords& City();
  static RosterRecords& Roster();
  static BelongingsRecords& Belongings();
  static PurchaseRecords& Purchases();
  static MultiplayerRecords& Multiplayer();
  static ProgressRecords& Progress();
  static ClanRecords& Clan();

  static std::string gameVersion;
  static int compatibilityVersion;
  static inline PlayersOwn<bool> isSpectator;                    // another player's city is shown
  static inline PlayersOwn<std::shared_ptr<GameData>> hostGame;  // of whose city that is
  // For windows that only show: the host's game for a visitor, else the player's own.
  static const std::shared_ptr<GameData>& ShownGame() { return isSpectator && hostGame ? hostGame : gameData; }
  static inline PlayersOwn<bool> isStartingUp;  // the start-up steps run

  static UserInfo* User();      // none without a device record
  static std::string UserId();  // likewise empty

  // The server's clock, as whoever keeps it plugs it in; the device's until then.
  static std::function<DateTime()> serverClock;
  static std::function<bool()> hasServerTime;
  static bool IsTimeSure() { return hasServerTime && hasServerTime(); }  // else the device's clock may be wrong
  static DateTime ServerTime() { return serverClock ? serverClock() : DeviceClock::UtcNow(); }
  static std::string TimeUntil(DateTime end);   // 2d3h, as a countdown shows it; never below 0
  static std::string TimeLeft(double seconds);  // the same
};
