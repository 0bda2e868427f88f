/*
 * Fetches the player's account record and saved game from the server, and turns a match snapshot
 * into a stored defence. The two loads with retries run as tasks of the game, wait a limited time
 * for each answer, and report through onFinished with the record and true, or with null and false.
 * A defence waits for the server's time, which dates both the game's entry and the user's record,
 * before it is saved and uploaded.
 */
#include "flow/OnlineRecords.h"

#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "data/player/UserInfo.h"
#include "data/resources/QevResourcesManager.h"
#include "data/storage/SaveGameManager.h"
#include "engine/base/log.h"
#include "flow/GameFSM.h"
#include "online/QevOnlineManager.h"
#include "rules/league/Defence.h"
#include "rules/matches/definitions/MultiplayerEvent.h"

namespace {
template <class Record>
struct Answer {
  // Kept apart from the record because null is an answer too: it ends the wait at once instead of
  // letting the time run out.
  bool hasCome = false;
  std::shared_ptr<Record> record;
  void Take(std::shared_ptr<Record> found) {
    record = std::move(found);
    hasCome = true;
  }
};

QevOnlineManager* Reachable() {
  return QevOnlineManager::InternetAvailable() ? QevOnlineManager::Instance.Get() : nullptr;
}
}  // namespace

void OnlineRecords::LoadUserInfoBootstrap(Finished<std::shared_ptr<UserInfo>> onFinished, int retries) {
  game_.StartTask(LoadUserInfo(std::move(onFinished), retries));
}

Routine OnlineRecords::LoadUserInfo(Finished<std::shared_ptr<UserInfo>> onFinished, int retries) {
  // The argument counts the tries already used, so a start at the limit fails without asking.
  // Losing the connection ends the loop early as well.
  for (; retries < MAX_LOAD_RETRIES && Reachable(); ++retries) {
    // Each try has its own answer. One that comes after the time limit fills an object that nobody
    // reads any more and can't be taken for the next try's.
    auto answer = std::make_shared<Answer<UserInfo>>();
    Reachable()->DownloadUserInfo([answer](std::shared_ptr<UserInfo> user) { answer->Take(std::move(user)); });
    Wait answered = Until([answer] { return answer->hasCome; }, LONGEST_ANSWER);
    co_await answered;
    if (answer->record) {
      onFinished(answer->record, true);
      co_return;
    }
    Log::Error("[LoadOnlineDataBootstrap] Error retrieving user info");
  }
  onFinished(nullptr, false);
}

void OnlineRecords::LoadOnlineDataBootstrap(
    Finished<std::shared_ptr<GameData>, std::shared_ptr<OnlineTaskManagerData>> onFinished, int retries) {
  game_.StartTask(LoadGame(std::move(onFinished), retries));
}

Routine OnlineRecords::LoadGame(Finished<std::shared_ptr<GameData>, std::shared_ptr<OnlineTaskManagerData>> onFinished,
                                int retries) {
  for (; retries < MAX_LOAD_RETRIES && Reachable(); ++retries) {
    Log::Info("[ONLINE] Trying to load online data, Retry: {0}", retries);
    auto answer = std::make_shared<Answer<GameData>>();
    SaveGameManager::DownloadByUploadId(CurrentGame::User()->gameDataUploadId,
                                        [answer](std::shared_ptr<GameData> game) { answer->Take(std::move(game)); });
    Wait answered = Until([answer] { return answer->hasCome; }, LONGEST_ANSWER);
    co_await answered;
    if (answer->record) {
      // The second record is null even on success; only the game is loaded here.
      onFinished(answer->record, nullptr, true);
      co_return;
    }
    Log::Error("[LoadOnlineDataBootstrap] Error retrieving GameData");
  }
  onFinished(nullptr, nullptr, false);
}

// Makes a single attempt and sets no time limit of its own, unlike LoadGame.
void OnlineRecords::LoadGameDataBootstrap(const std::string& uploadId, Finished<std::shared_ptr<GameData>> onFinished) {
  Log::Info("Load Game Data With Upload ID: {0}", uploadId);
  SaveGameManager::DownloadByUploadId(uploadId, [onFinished](std::shared_ptr<GameData> game) {
    if (!game) Log::Error("[LoadOnlineDataBootstrap] Error retrieving GameData");
    onFinished(game, game != nullptr);
  });
}

void OnlineRecords::SaveAndUploadMultiplayerEventData(MatchSnapshot& matchSnapshot,
                                                      std::function<void(bool)> onCompleted) {
  // Wraps the optional callback, so each way out can report without testing it.
  auto end = [onCompleted](bool success) {
    if (onCompleted) onCompleted(success);
  };
  auto* event = dynamic_cast<MultiplayerEvent*>(BaseMatch::Of(matchSnapshot));
  auto defence = event ? MultiplayerEvent::NewFromMatchSnapshot(matchSnapshot) : nullptr;
  if (!defence) {
    Log::Error(
        "[ERROR] Servere error. There was an error creating a new MultiplayerEventData using the existing "
        "MatchSnapshot");
    return end(false);
  }
  if (!QevOnlineManager::Instance) return end(false);
  // The answer comes later, so the event is tested again then. Without it or the time nothing is
  // stored, and the caller gets false.
  QevOnlineManager::Instance->GetServerTime({&game_, [event = Ref(event), defence, end](std::optional<DateTime> time) {
                                               if (!time) Log::Error("Server time is null");
                                               if (time && event) ApplyDefence(*event, defence, *time);
                                               end(time && event);
                                             }});
}

void OnlineRecords::ApplyDefence(const MultiplayerEvent& event, const std::shared_ptr<MultiplayerEventData>& defence,
                                 DateTime serverTime) {
  GameData& game = *CurrentGame::gameData;
  UserInfo& user = *CurrentGame::User();
  int season = event.GetCurrentSeasonConfigIndex(user, serverTime);
  // Looked up before the new defence is stored, or the first one of a season would look like a
  // repeat and earn nothing.
  auto previous = game.SearchMultiplayerEvent(defence->eventId);
  if (!previous || previous->IsOutdated(season))
    if (QevResourcesManager* resources = QevResourcesManager::Instance)
      resources->Earn(ResourceTypes::HARD_COIN, Defence::rewardForTheFirstOne);
  game.UpdateOrCreateMultiplayerEvent(defence);
  defence->RefreshDate(serverTime);
  defence->RefreshSeasonIndex(season);
  user.CreateMultiplayerEventIfNeeded(defence.get());
  user.UpdateMultiplayerEventSyncData(defence->eventId, serverTime);
  Log::Info("Multiplayer event updated: {0}", serverTime.ToIso());
  Defence::Tell(*defence, event.GetEndDate());
  if (!QevOnlineManager::performingMaintenance)
    SaveGameManager::Instance->SaveGameAndUpload(false, "Defensive Configuration");
}

// Haversine distance in metres between two points in degrees, with the latitude in x. One degree
// of latitude makes "a" about 0.000076 and the distance about 111195 metres, so a limit of 112000
// accepts it and 111000 does not. A distance equal to the limit counts as outside.
bool OnlineRecords::CheckIfPositionInsideARadius(vec2 eventPosition, vec2 playerPosition, int distanceAllowed) {
  constexpr float EARTH = 6.371e6f;
  vec2 from = glm::radians(eventPosition), to = glm::radians(playerPosition), half = glm::sin((to - from) * 0.5f);
  float a = half.x * half.x + std::cos(from.x) * std::cos(to.x) * half.y * half.y;
  return 2 * std::atan2(std::sqrt(a), std::sqrt(1 - a)) * EARTH < float(distanceAllowed);
}
