#pragma once
#include "engine/base/date.h"
#include "engine/world/component.h"

class GameFSM;
class MultiplayerEvent;
struct GameData;
struct MatchSnapshot;
struct MultiplayerEventData;
struct OnlineTaskManagerData;
struct UserInfo;

// The player's records on the server, as the start-up and the events need them: each is tried a few times, and every
// operation answers exactly once.
class OnlineRecords {
 public:
  static constexpr int MAX_LOAD_RETRIES = 3;
  static constexpr double LONGEST_ANSWER = 10;  // seconds; then the next try begins
  template <class... Found>
  using Finished = std::function<void(Found..., bool)>;
  explicit OnlineRecords(GameFSM& game) : game_(game) {}

  // None and false without a connection, and after the last of the tries; "retries" of them have been made before.
  void LoadUserInfoBootstrap(Finished<std::shared_ptr<UserInfo>> onFinished, int retries = 0);
  // The tasks of today's saves lie in the game itself; their own record is none.
  void LoadOnlineDataBootstrap(Finished<std::shared_ptr<GameData>, std::shared_ptr<OnlineTaskManagerData>> onFinished,
                               int retries = 0);
  void LoadGameDataBootstrap(const std::string& uploadId, Finished<std::shared_ptr<GameData>> onFinished);  // one try

  // Keeps the defence that was placed for an event, and rewards the first one of each season. While the server can't be
  // reached the one before it stays.
  void SaveAndUploadMultiplayerEventData(MatchSnapshot& matchSnapshot, std::function<void(bool)> onCompleted);

  // Both as latitude and longitude in degrees; the distance is in metres.
  static bool CheckIfPositionInsideARadius(vec2 eventPosition, vec2 playerPosition, int distanceAllowed);

 private:
  Routine LoadUserInfo(Finished<std::shared_ptr<UserInfo>> onFinished, int retries);
  Routine LoadGame(Finished<std::shared_ptr<GameData>, std::shared_ptr<OnlineTaskManagerData>> onFinished, int retries);
  static void ApplyDefence(const MultiplayerEvent& event, const std::shared_ptr<MultiplayerEventData>& defence,
                           DateTime serverTime);
  GameFSM& game_;
};
