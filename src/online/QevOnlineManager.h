#pragma once
#include "data/storage/CloudSaves.h"
#include "engine/base/date.h"
#include "engine/world/component.h"
#include "online/UnansweredOperations.h"
#include "services/SignIn.h"

struct AuthenticateRequest;
struct Leaderboard;
struct UserInfo;

// The game's one door to its server: whether it can be used, and the player's records on it. Without a connection every
// operation answers that it failed.
class QevOnlineManager : public Component, public CloudSaves, public UnansweredOperations {
 public:
  static constexpr const char* USER_INFO_KEY = "UserInfo";  // the profile, as JSON
  static constexpr const char* SAVE_KEY = "NGD";            // the saved game: packed, encrypted, in Base64
  static constexpr const char* OFFLINE_WARNING = "Internet unavailable";
  static inline Ref<QevOnlineManager> Instance;
  // In the folder of a player's game that the staff plays: whose it is.
  static constexpr const char* MAINTENANCE_ID_KEY = "MaintenanceUserID";
  static inline bool performingMaintenance = false;  // it is such a game
  static inline std::string userMaintenanceID;

  static inline int64_t session = 0;  // of the last login; the server knows by it who has signed in elsewhere since
  // The server has refused the city for that reason. Where the player goes on with it, the next sign-in sends it again.
  static inline bool owesCity = false;

  bool onlineActivated = true;  // for this scene
  DESCRIBED_CLASS(QevOnlineManager)

  static bool InternetAvailable();
  bool IsReady() const override;  // and the player is signed in, in his newest city (WhoPlays.h)
  static bool IsOnline();         // there is such a door, and it is ready
  bool IsUnderMaintenance() const override { return performingMaintenance; }
  bool IsUploadWelcome() const override;

  // Signs in as the player to whom the account leads with which he has signed in, or else to whom this device belongs:
  // a new one when it is seen for the first time.
  void AuthenticateWithDevice(Reply<const AuthenticateRequest&> answer);

  // An account elsewhere that leads to this player's city and that he is signed in with on this device.
  static std::optional<SignInKind> LinkedAccount();
  // From then on it leads nowhere.
  void UnlinkAccount(Reply<bool> answer);

  // Brings what RemoteConfiguration reads; answers whether it came.
  void DownloadRemoteConfiguration(Reply<bool> answer);
  // Corrected texts as a table: rows of a key and its texts. Empty when there are none.
  void DownloadLocalizationDelta(Reply<const std::string&> answer);
  // The league's season.
  void DownloadSeason(Reply<bool> answer);

  // For the ranking; nobody waits for it.
  static void PostSeasonPassScore(int score);

  // The name that all others see; answers it as the server keeps it.
  static void ChangeUserName(const std::string& name, Reply<bool, const std::string&> answer);

  void GetServerTime(Reply<std::optional<DateTime>> answer);
  // The player's own profile, or that of another player.
  void DownloadUserInfo(Reply<std::shared_ptr<UserInfo>> answer, const std::string& playerId = "");
  void UploadUserInfo(const UserInfo& user, Reply<bool> answer);

  // Rankings by the points of the league's season; false when the server can't be reached.
  void GetGlobalLeaderboard(int count, Reply<bool, const Leaderboard&> answer);
  void GetLocalLeaderboard(int count, const std::string& country, Reply<bool, const Leaderboard&> answer);
  // Of an event with a ranking of its own, after telling the server what the player has reached in it.
  void GetEventLeaderboard(const std::string& statistic, int ownScore, int count,
                           Reply<bool, const Leaderboard&> answer);
  void GetSocialLeaderboard(int count, std::vector<std::string> friends, Reply<bool, const Leaderboard&> answer);
  void GetShard(Reply<bool, const Leaderboard&> answer);  // those about the player
  void GetPositionInLeaderBoard(Reply<int> answer);       // from 0; -1: none
  static bool IsTooNewToShow();                           // for rankings
  // What others see of the player: power, fame, level and the like.
  void UpdatePlayerStatistics(Reply<bool> answer = {});

  // What the save manager asks for. A save is known by the id of its player.
  void UploadSaveGame(std::shared_ptr<const std::string> json, bool force, const std::string& playerId,
                      Reply<bool> answer) override;
  void SaveSnapshot(const std::string& base64, Reply<bool> answer) override;
  void DownloadSaveGameByUploadId(const std::string& uploadId, Reply<bool, const std::string&> answer) override;
  std::shared_ptr<GameData> ReadOlderSave(const std::string& text) override;

 protected:
  void OnCreate() override;
  void OnDestroy() override;

 private:
  bool IsReachable() const;  // by whoever is signed in, also while he chooses a city
  void Upload(std::map<std::string, std::string> data, Reply<bool> answer);
};
