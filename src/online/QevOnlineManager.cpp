/*
 * Checks whether the server can be used and carries the player's profile and saved game to and
 * from it. The checks build on each other: a connection, then somebody signed in (IsReachable),
 * then a settled city (IsReady). A save is packed in the background, sent by Upload with the
 * device and session it comes from, and followed by the player's name or numbers. A download tries
 * the packed save first and falls back on the older form. What can't be done is answered through
 * Refuse in a later frame, so callers never get that answer while they are still calling.
 */
#include "online/QevOnlineManager.h"

#include "core/InternetConnectionChecker.h"
#include "data/player/CurrentGame.h"
#include "data/player/PfGameData.h"
#include "data/player/UserInfo.h"
#include "data/storage/SaveGameManager.h"
#include "engine/base/log.h"
#include "engine/files/background.h"
#include "online/OwnName.h"
#include "online/PackedSave.h"
#include "online/PlayFabCore.h"
#include "online/Uploader.h"
#include "online/WhoPlays.h"
#include "online/server/SnapshotRequests.h"
#include "services/Backend.h"
#include "services/Services.h"
#include "services/backend/PlayerRequests.h"
#include "services/backend/StatisticRequests.h"
#include "services/backend/TitleRequests.h"

DESCRIBE(QevOnlineManager) {
  type.Base<Component>();
  FIELDS(onlineActivated);
}

namespace {
Backend& Server() { return Services::Get().backend; }

// In a later frame, as any other answer.
template <class Answer>
void Refuse(Answer answer) {
  Log::Warning(QevOnlineManager::OFFLINE_WARNING);
  Background::OnMainThread(std::move(answer));
}

// Names no keys in its request and joins whatever values come back into one text. The false in its
// answer says that the text is not the JSON of a packed save. A refused download answers false as
// well, with an empty text, so the flag alone doesn't tell the two apart.
void DownloadOlderSave(const std::string& uploadId, Reply<bool, const std::string&> answer) {
  Server().Ask(GetUserData{uploadId, {}},
               [answer](const auto& result) { answer(false, PfGameData::Join(result.answer.data)); });
}
}  // namespace

// The backend gets the two functions themselves, not their results, so it can ask again after the
// player or his city has changed.
void QevOnlineManager::OnCreate() {
  Instance = this;
  SaveGameManager::cloud = this;
  if (Services::Exist()) Server().player = {CurrentGame::UserId, WhoPlays::IsSettled};
}

void QevOnlineManager::OnDestroy() {
  // Another manager may have registered itself before this one goes; its registration must
  // survive.
  if (SaveGameManager::cloud == this) SaveGameManager::cloud = nullptr;
}

// Where the server wants it, others hear of new players some days later.
bool QevOnlineManager::IsTooNewToShow() {
  // With 3 days set, an account created on the 1st is too new until the same time on the 4th. With
  // 0 days nobody is held back once the server's time has reached his creation, and without a core
  // nobody is either.
  const PlayFabCore* core = PlayFabCore::Instance;
  return core && CurrentGame::ServerTime() < core->authRequest.created.AddDays(core->timeBetweenSaveStatistics);
}

bool QevOnlineManager::InternetAvailable() {
  const InternetConnectionChecker* probe = InternetConnectionChecker::Instance;
  return probe && probe->InternetAvailable();
}

bool QevOnlineManager::IsReachable() const {
  // Services::Exist() has to stand before Server(), which fetches the services without asking
  // whether they are there.
  return onlineActivated && InternetAvailable() && Services::Exist() && Server().IsSignedIn();
}
bool QevOnlineManager::IsReady() const { return IsReachable() && WhoPlays::IsSettled(); }

bool QevOnlineManager::IsOnline() { return Instance && Instance->IsReady(); }

bool QevOnlineManager::IsUploadWelcome() const {
  const UserInfo* user = CurrentGame::User();
  const PlayFabCore* core = PlayFabCore::Instance;
  // A city that was never uploaded shouldn't wait for the pause between uploads, and without user
  // or core there is nothing to measure it by.
  if (!user || !core || !user->GetHasEverBeenUploaded()) return true;
  TimeSpan since = CurrentGame::ServerTime() - user->GetLastTimeWriteOnlineUtc();
  // The setting is in minutes: 24 makes 1440 seconds, so 1439 is too early and 1440 is welcome. A
  // last upload that seems to lie in the future counts as welcome too, or a wrong time could hold
  // uploads back until the clock has caught up with it.
  return since.ticks < 0 || since.TotalSeconds() >= core->timeBetweenSaveInPlayFab * 60;
}

void QevOnlineManager::GetServerTime(Reply<std::optional<DateTime>> answer) {
  // Only the connection is tested here, not the sign-in or the city, so the time can be asked for
  // earlier than the player's records.
  if (!InternetAvailable()) return Refuse([answer] { answer(std::nullopt); });
  Server().Ask(::GetServerTime{}, {this, [answer](const auto& result) {
                                     answer(result.IsSuccess() ? std::optional(result.answer.time) : std::nullopt);
                                   }});
}

void QevOnlineManager::PostSeasonPassScore(int score) {
  if (IsOnline()) Server().Ask(UpdateStatistics{{{"SeasonPassScore", score}}, ""});
}

void QevOnlineManager::DownloadUserInfo(Reply<std::shared_ptr<UserInfo>> answer, const std::string& playerId) {
  if (!IsReady()) return Refuse([answer] { answer(nullptr); });
  Server().Ask(GetUserData{playerId, {USER_INFO_KEY}}, {this, [answer](const auto& result) {
                                                          // A record without a profile is answered with null,
                                                          // the same as being offline. OnLoad runs before the
                                                          // profile is handed over, so receivers get it ready
                                                          // for use.
                                                          auto found = result.answer.data.find(USER_INFO_KEY);
                                                          std::shared_ptr<UserInfo> user;
                                                          if (found != result.answer.data.end())
                                                            user =
                                                                QevSerializator<UserInfo>::Deserialize(found->second);
                                                          if (user) user->OnLoad();
                                                          answer(user);
                                                        }});
}

void QevOnlineManager::UploadUserInfo(const UserInfo& user, Reply<bool> answer) {
  if (!IsReady()) return Refuse([answer] { answer(false); });
  Upload({{USER_INFO_KEY, QevSerializator<UserInfo>::Serialize(user)}}, answer);
}

void QevOnlineManager::Upload(std::map<std::string, std::string> data, Reply<bool> answer) {
  // While saving on this device fails, the uploaded city is marked as nobody's, so that the device
  // isn't named as a keeper of what it couldn't write. Without a save manager nothing is known to
  // fail, and the device is named.
  bool isKeptHere = !SaveGameManager::Instance || !SaveGameManager::Instance->IsSavingFailing();
  data[Uploader::KEY] = isKeptHere ? Uploader::ThisDevice() : Uploader::NOBODY;
  // The session is remembered as it was when the data left. Sent in session 5 and refused while
  // session is still 5, the player is signed out; if session has become 6 by then, he stays signed
  // in and only owesCity is set.
  auto hear = [answer, sent = session](const BackendResult<UpdateUserData::Answer>& result) {
    if (!result.IsSuccess()) Log::Warning(result.error.message);
    bool isRefused = result.error.code == BackendErrorCode::InvalidAuthToken;
    // This only ever sets the flag: a later upload that succeeds doesn't clear it here.
    owesCity |= isRefused;
    // The player has gone on elsewhere: the next sign-in, which follows by itself, asks him which city is to live on.
    // Refused because this very device has signed in anew meanwhile, it is only sent again.
    if (isRefused && sent == session) WhoPlays::SignOut();
    answer(result.IsSuccess());
  };
  Server().Ask(UpdateUserData{std::move(data), {}, session}, {this, hear});
}

// Packing takes as long as a few pictures, so it is done beside the game.
void QevOnlineManager::UploadSaveGame(std::shared_ptr<const std::string> json, bool, const std::string&,
                                      Reply<bool> answer) {
  if (!IsReady() || !CurrentGame::User()) return Refuse([answer] { answer(false); });
  UserInfo& user = *CurrentGame::User();
  // Set before the profile is turned into text below, so that the uploaded profile already names
  // the player under whom its save lies.
  user.gameDataUploadId = Server().PlayerId();
  // The map is filled here, completed by the background work and emptied when that is done. The
  // three follow one another, which is why it needs no lock; nothing in this method may touch it
  // once Run has been called.
  auto data = std::make_shared<std::map<std::string, std::string>>();
  (*data)[USER_INFO_KEY] = QevSerializator<UserInfo>::Serialize(user);
  Background::Run([json, data] { (*data)[SAVE_KEY] = PackedSave::Pack(*json); },
                  [self = Ref(this), data, answer] {
                    // The manager can be gone by the time the packing ends. Nothing is sent then,
                    // but the caller still hears that it failed.
                    if (!self) return answer(false);
                    self->Upload(std::move(*data), {self, [self, answer](bool works) {
                                                      // Numbers and name follow only a city that has
                                                      // arrived. For a player who is too new just the name
                                                      // is told; otherwise UpdatePlayerStatistics tells
                                                      // the name along with the numbers.
                                                      if (works)
                                                        IsTooNewToShow() ? OwnName::Tell()
                                                                         : self->UpdatePlayerStatistics();
                                                      answer(works);
                                                    }});
                  });
}

// Also of a city that is about to be replaced.
void QevOnlineManager::SaveSnapshot(const std::string& base64, Reply<bool> answer) {
  // IsReachable is enough, because the choice between cities may still be open. The ids must
  // match, or the city in memory would be kept under another player who has just signed in.
  if (!IsReachable() || Server().PlayerId() != CurrentGame::UserId()) return Refuse([answer] { answer(false); });
  OnlineMessageRecoveryData snapshot = OnlineMessageRecoveryData::Of(*CurrentGame::gameData, *CurrentGame::User());
  snapshot.d = base64;
  Server().Ask(KeepSnapshot{std::move(snapshot)}, {this, [answer](const auto& result) { answer(result.IsSuccess()); }});
}

void QevOnlineManager::DownloadSaveGameByUploadId(const std::string& uploadId, Reply<bool, const std::string&> answer) {
  // As with snapshots, the city needn't be settled: a save can be fetched while the player is
  // still choosing.
  if (!IsReachable()) return Refuse([answer] { answer(false, ""); });
  Server().Ask(GetUserData{uploadId, {SAVE_KEY}},
               {this, [uploadId, answer](const auto& result) {
                  auto found = result.answer.data.find(SAVE_KEY);
                  // There are two ways to the older form: no packed save in the record, or one
                  // that unpacks to nothing. A true answer therefore comes with a text that isn't
                  // empty.
                  if (found == result.answer.data.end()) return DownloadOlderSave(uploadId, answer);
                  // Shared by both steps: the background work writes the text, and the answer
                  // reads it only after that has finished.
                  auto json = std::make_shared<std::string>();
                  Background::Run([json, packed = found->second] { *json = PackedSave::Unpack(packed); },
                                  [json, uploadId, answer] {
                                    json->empty() ? DownloadOlderSave(uploadId, answer) : answer(true, *json);
                                  });
                }});
}

// Reads the text that PfGameData::Join has put together in DownloadOlderSave.
std::shared_ptr<GameData> QevOnlineManager::ReadOlderSave(const std::string& text) {
  return PfGameData::SetGameDataFromPlayFab(text);
}
