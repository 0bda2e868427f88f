#include "data/storage/SaveGameManager.h"

#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "data/player/UserLocalData.h"
#include "data/resources/QevResourcesManager.h"
#include "data/storage/GameFile.h"
#include "data/storage/LocalSaveGame.h"
#include "data/storage/SaveSoon.h"
#include "engine/base/log.h"
#include "engine/files/background.h"
#include "engine/files/files.h"
#include "engine/world/world.h"

DESCRIBE(SaveGameManager) { type.Base<Component>(); }

Ref<SaveGameManager> SaveGameManager::Instance;
CloudSaves* SaveGameManager::cloud = nullptr;
Event<GameData&> SaveGameManager::OnPrepareGameData;

void SaveGameManager::OnCreate() {
  if (!Instance) Instance = this;
  snapshots.Load();
  // Also while the stage stands still.
  World::Get().onAnswers.Add(this, &SaveGameManager::OnEveryFrame);
}

void SaveGameManager::OnPause(bool paused) {
  if (!paused) {
    // What did not get there before the pause is old by now; the player may have been on another device.
    if (isWriting_ || isUploading_) cancelSaveGameRequest_ = true;
    return;
  }
  // There may be no next frame: what waits for the write that runs is written right behind it.
  if (WillSave()) PerformSave(pending_.Take());
}

// Nothing that was asked for is left behind; the last write ends before the program does.
void SaveGameManager::OnQuit() {
  auto mayWrite = [this](const Waiting& save) { return save && (!IsOff() || save->evenIfOff); };
  bool isWanted = mayWrite(pending_) || mayWrite(soft_);
  if (!isWanted || !CurrentGame::User() || !CurrentGame::gameData) return;
  pending_.Forget();
  soft_.Forget();
  TakeTextOfRecords();
  WriteOnDevice(nullptr);
}

void SaveGameManager::Activate() {
  Log::Info("<color=#a13800> On: Activate Save Game Manager ****************************************** </color>");
  isActive_ = true;
}

void SaveGameManager::Deactivate() {
  Log::Info("<color=#a13800> Off: Deactivate Save Game Manager ****************************************** </color>");
  isActive_ = false;
}

void SaveGameManager::ToggleSaving(bool on) {
  if (on == canSave_) return;
  Log::Info("<color=orange> TOGGLE SAVEGAME: {0} ****************************************** </color>", on);
  canSave_ = on;
  if (!on && pending_ && !pending_->evenIfOff) PutsOff(pending_.Take());
  if (on && putOff_) pending_.Add(putOff_.Take());
}

void SaveGameManager::Waiting::Add(const Request& later) {
  if (!request_) {
    request_ = later;
    return;
  }
  request_->forceUpload |= later.forceUpload;
  request_->uploadNow |= later.uploadNow;
  request_->allowUpload |= later.allowUpload;
  request_->evenIfOff |= later.evenIfOff;
  if (!later.reason.empty()) request_->reason = later.reason;
  if (!later.playerId.empty()) request_->playerId = later.playerId;
}

void SaveSoon(const std::string& deed) {
  SaveGameManager* saves = SaveGameManager::Instance;
  if (!saves) return;
  saves->SaveGame();
  if (!deed.empty()) saves->SaveGameSoftWithUpload(deed);
}
void SaveAndUploadSoon(const std::string& deed) {
  if (SaveGameManager* saves = SaveGameManager::Instance) saves->SaveGameAndUpload(true, deed);
}
void WhenSaved(Reply<> then) {
  SaveSoon();
  if (SaveGameManager* saves = SaveGameManager::Instance) saves->WhenWritten(std::move(then));
}
void WhenUploaded(Reply<> then) {
  SaveAndUploadSoon();
  if (SaveGameManager* saves = SaveGameManager::Instance) saves->WhenUploaded(std::move(then));
}

bool SaveGameManager::PutsOff(const Request& request) {
  if (isActive_ && !canSave_) {
    putOff_.Add(request);
    if (keepsMeanwhile) ForceLocalSave();
  }
  return IsOff();
}

void SaveGameManager::SaveGame(bool forceUpload) {
  Request request{.forceUpload = forceUpload};
  if (PutsOff(request)) {
    RefreshCachedData();
    return Log::Warning("[WARNING] SaveGameManager disabled");
  }
  pending_.Add(request);
}

void SaveGameManager::SaveGameSoftWithUpload(const std::string& reason) {
  Request request{.uploadNow = !(cloud && cloud->IsUnderMaintenance()), .reason = reason};
  if (PutsOff(request))
    return Log::Warning("[WARNING] SaveGameSoftWithUpload discarted because SaveGameManager is disabled.");
  uploads.ForgetStamp();
  uploads.SetSecondsLeftToUpload(SOFT_FORCE_ONLINE_THRESHOLD);
  soft_.Add(request);
  softSaveGameTimeCounter_ = SOFT_FORCE_ONLINE_THRESHOLD;
}

void SaveGameManager::SaveGameAndUpload(bool forceUpload, const std::string& reason, const std::string& playerId) {
  Request request{.forceUpload = forceUpload, .uploadNow = true, .reason = reason, .playerId = playerId};
  if (PutsOff(request))
    return Log::Warning("[WARNING] SaveGameAndUpload discarted because SaveGameManager is disabled.");
  Log::Info("SaveGameAndUpload()...");
  uploads.SetSecondsLeftToUpload(0);
  pending_.Add(request);
}

void SaveGameManager::ForceLocalSave() {
  Log::Info("ForceLocalSave ()...");
  pending_.Add({.allowUpload = false, .evenIfOff = true});
}

void SaveGameManager::RefreshGameData() {
  GameData& game = *CurrentGame::gameData;
  QevResourcesManager* resources = QevResourcesManager::Instance;
  if (resources && resources->Initialized && resources->GetAllResources().get() != &game.resources)
    game.resources = *resources->GetAllResources();
  if (const UserInfo* user = CurrentGame::User()) game.FillExtraData(*user);
  OnPrepareGameData(game);
}

std::string SaveGameManager::PrepareGameData() {
  RefreshGameData();
  return QevSerializator<GameData>::Serialize(*CurrentGame::gameData);
}

void SaveGameManager::RefreshCachedData() {
  UserInfo* user = CurrentGame::User();
  if (!user || !CurrentGame::gameData) return;
  user->OverridePlayerPower(CurrentGame::gameData->GetBestFightersPower(false));
  user->RefreshDeviceName(cloud && cloud->IsUnderMaintenance());
}

std::string SaveGameManager::SaveFile(const std::string& className, std::string_view json,
                                      const SaveFileOptions& options) {
  std::string bytes = DataEncryptor::Convert(json, options.Form());
  if (options.wantLocalSave)
    SaveFiles::Save(options.customPrefix + className, bytes, ConversionMode::CompressedAndEncrypted);
  return bytes;
}

void SaveGameManager::SaveMaintenanceBackup(const std::string& backupPrefix) {
  if (!CurrentGame::gameData || !CurrentGame::userSaveGame) return;
  SaveFileOptions options = SaveFileOptions::For(conversionMode_);
  options.customPrefix = backupPrefix;
  SaveFile("GameData", PrepareGameData(), options);
  SaveFile(*CurrentGame::userSaveGame, options);
}

void SaveGameManager::PerformSave(const Request& request) {
  UserInfo* user = CurrentGame::User();
  if (!user || !CurrentGame::gameData) return Log::Warning("[WARNING] There is no game to save");
  bool isDue = !isUploading_ && uploads.SecondsLeftToUpload() <= 0 && uploads.IsStampModified() &&
               !(cloud && cloud->IsUnderMaintenance());
  bool isWelcome = !cloud || cloud->IsUploadWelcome();
  Request decided = request;
  decided.uploadNow = request.forceUpload || (request.allowUpload && isWelcome && (request.uploadNow || isDue));
  if (decided.uploadNow && (isUploading_ || !canSave_)) {
    (canSave_ ? nextUpload_ : putOff_).Add(decided);
    decided.uploadNow = false;
  }
  if (decided.uploadNow) {
    if (soft_ && decided.reason.empty()) decided.reason = soft_->reason;
    soft_.Forget();
    ++CurrentGame::gameData->saveGameStats[decided.reason.empty() ? "Timer" : decided.reason];
  }
  isWriting_ = true;
  isSavingSecurityTimer_ = 0;
  TakeTextOfRecords();
  WriteOnDevice([this, write = ++write_, decided](bool written) { OnWritten(write, decided, written); });
}

void SaveGameManager::TakeTextOfRecords() {
  RefreshCachedData();
  UserInfo& user = *CurrentGame::User();
  user.SetLastTimeWriteLocalUtc(CurrentGame::ServerTime());
  user.OnSave();
  // The device learns of an upload when it has come through: the game may end before.
  DateTime begun = user.lastTimeWriteOnlineUtc;
  bool hasBegun = user.hasEverBeenUploaded;
  if (isUploading_) RestoreUploadDate();
  deviceJson_ = std::make_shared<std::string>(QevSerializator<UserLocalData>::Serialize(*CurrentGame::userSaveGame));
  user.lastTimeWriteOnlineUtc = begun;
  user.hasEverBeenUploaded = hasBegun;
  gameJson_ = std::make_shared<std::string>(PrepareGameData());
}

// The one file with both records comes first: a save counts from the moment at which it is in place.
void SaveGameManager::WriteOnDevice(std::function<void(bool)> done) {
  auto written = std::make_shared<bool>(false);
  auto write = [written, game = gameJson_, device = deviceJson_, options = SaveFileOptions::For(conversionMode_)] {
    std::string error;
    *written = Files::Write(GameFile::Path(), GameFile::Join(*game, *device), &error);
    if (!*written) return Log::Error("[ERROR] The game can't be saved: {0}", error);
    SaveFile("GameData", *game, options);
    SaveFile("UserLocalData", *device, options);
  };
  Background::Run(write, [self = Ref(this), written, done] {
    if (self && done) done(*written);
  });
}

void SaveGameManager::OnWritten(int write, const Request& request, bool written) {
  if (write != write_ || !isWriting_) return;
  isWriting_ = false;
  if (written) {
    Log::Info("<color=green>UserLocalData Saved</color>");
    Log::Info("<color=green>GameData Saved</color>");
    Answer(whenWritten_, write);
  } else {
    if (!soft_) softSaveGameTimeCounter_ = TIME_TO_RETRY_AFTER_WRITE_ERROR;
    soft_.Add({.allowUpload = request.allowUpload, .evenIfOff = request.evenIfOff});
  }
  if (std::exchange(isFailing_, !written) == written) OnSavingFails(isFailing_);
  if (request.uploadNow) return DoSaveOnline(request);
  if (!isUploading_) cancelSaveGameRequest_ = false;  // there was nothing to cancel; the next upload is a new one
  if (written) OnSaved();
}

void SaveGameManager::Answer(std::vector<Awaited>& all, int write) {
  auto later = std::partition(all.begin(), all.end(), [&](auto& a) { return a.write <= write; });
  std::vector<Awaited> reached(std::make_move_iterator(all.begin()), std::make_move_iterator(later));
  all.erase(all.begin(), later);
  for (const Awaited& awaited : reached) awaited.then();
}

void SaveGameManager::DoSaveOnline(const Request& request) {
  isUploading_ = true;
  uploadedWrite_ = write_;
  isUploadingSecurityTimer_ = 0;
  ++upload_;
  if (UserInfo* user = CurrentGame::User()) {
    fallbackDate_ = user->lastTimeWriteOnlineUtc;
    hadBeenUploaded_ = user->hasEverBeenUploaded;
    user->SetLastTimeWriteOnlineUtc(CurrentGame::ServerTime());  // so that the uploaded copy has it
  }
  if (CurrentGame::isStartingUp || !cloud) {
    Log::Warning(
        "[WARNING] Can't save online because context isn't valid. Init running? {0} OnlineManager Is Ready? {1} "
        "Savegame is null? ",
        CurrentGame::isStartingUp, cloud && cloud->IsReady());
    return OnUploaded(upload_, false);
  }
  if (cancelSaveGameRequest_) {
    Log::Warning("SaveGame cancelled because going to background while while a saving operation was active");
    return OnUploaded(upload_, false);
  }
  Log::Info("<color=green> Starting ONLINE save game</color>");
  cloud->UploadSaveGame(gameJson_, request.forceUpload, request.playerId,
                        {this, [this, upload = upload_](bool success) { OnUploaded(upload, success); }});
}

void SaveGameManager::OnUploaded(int upload, bool success) {
  if (upload != upload_ || !isUploading_) return;
  isUploading_ = false;
  bool wasCancelled = std::exchange(cancelSaveGameRequest_, false);
  if (success) {
    Log::Info("<color=green> Save SUCCESFULLY uploaded.</color>");
    uploads.OnUploaded();
    pending_.Add({.allowUpload = false});  // with the upload's date
    Answer(whenUploaded_, uploadedWrite_);
  } else {
    Log::Warning("[WARNING] Couldn't upload GameData: {0}", success);
    RestoreUploadDate();
    uploads.SetSecondsLeftToUpload(TIME_TO_RETRY_AFTER_UPLOAD_ERROR);
  }
  if (!wasCancelled) OnSaved();
  UploadCompleteHandler(success);
}

void SaveGameManager::RestoreUploadDate() {
  UserInfo* user = CurrentGame::User();
  if (!user) return;
  user->lastTimeWriteOnlineUtc = fallbackDate_;
  user->hasEverBeenUploaded = hadBeenUploaded_;
}

void SaveGameManager::CheckTimeouts(float step) {
  if (isWriting_ && (isSavingSecurityTimer_ += step) >= IS_SAVING_TIMEOUT) {
    Log::Error("[ERROR] Resetting IsSaving because it was set to true during a long time!");
    isWriting_ = false;
  }
  if (isUploading_ && (isUploadingSecurityTimer_ += step) >= IS_UPLOADING_TIMEOUT) {
    Log::Error("ERROR] Resetting is IsUploading beacause it was set to true during a long time");
    OnUploaded(upload_, false);
  }
}

void SaveGameManager::OnEveryFrame() {
  float step = World::Get().screen.step;
  CheckTimeouts(step);
  // Somebody waits for the server, and no other save may come for long. Not while it is out of reach: each try writes
  // the whole game.
  bool isOnItsWay = pending_ || soft_ || isWriting_ || isUploading_;
  if (!whenUploaded_.empty() && !isOnItsWay && uploads.SecondsLeftToUpload() <= 0 && cloud && cloud->IsReady())
    pending_.Add({.forceUpload = true});
  if (soft_ && (softSaveGameTimeCounter_ -= step) <= 0) pending_.Add(soft_.Take());
  if (nextUpload_ && !isUploading_) pending_.Add(nextUpload_.Take());
  if (WillSave() && !isWriting_) PerformSave(pending_.Take());
}

void SaveGameManager::DownloadByUploadId(const std::string& uploadId, Reply<std::shared_ptr<GameData>> answer) {
  if (uploadId.empty() || !cloud) {
    Log::Error("[ERROR] Can't download file without uploadId");
    return Background::OnMainThread([answer] { answer(nullptr); });
  }
  cloud->DownloadSaveGameByUploadId(uploadId, {[uploadId, answer](bool isCurrent, const std::string& text) {
                                      if (text.empty())
                                        Log::Error("[EROR] Can't download save game with upload id: {0} ", uploadId);
                                      answer(text.empty() ? nullptr
                                             : isCurrent  ? QevSerializator<GameData>::Deserialize(text)
                                                          : cloud->ReadOlderSave(text));
                                    }});
}
