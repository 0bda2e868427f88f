/*
 * Collects requests to save and serves them from the frame loop. A request only raises asked_ or
 * leaves a wish with uploads; PerformSave later turns the records into text, has it written in the
 * background and, when the answer is back, hands the same game text to the upload. The number in
 * write_ ties answers and waiting callers to their write, and saving_ decides which requests get
 * through.
 */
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
  // There may be no next frame: what waits for the write that runs is written right behind it.
  if (paused && WillSave()) PerformSave();
}

// Nothing that was asked for is left behind; the last write ends before the program does.
void SaveGameManager::OnQuit() {
  // A wish may still be in its quiet time or behind another upload, where WillSave doesn't count
  // it. The game is at least written on the device then; nothing is sent from here.
  bool isWanted = WillSave() || (CanSave() && uploads.HasWish());
  if (isWanted && CurrentGame::User() && CurrentGame::gameData) WriteOnDevice(TakeTextOfRecords(), nullptr);
}

void SaveGameManager::Activate() {
  Log::Info("<color=#a13800> On: Activate Save Game Manager ****************************************** </color>");
  if (!IsActive()) saving_ = Saving::On;
}

void SaveGameManager::Deactivate() {
  Log::Info("<color=#a13800> Off: Deactivate Save Game Manager ****************************************** </color>");
  saving_ = Saving::Off;
}

void SaveGameManager::ToggleSaving(bool on, bool playsOn) {
  // OnDevice goes on writing but sends nothing. PutOff holds requests back: asked_ keeps them
  // until saving is on again.
  Saving now = on ? Saving::On : playsOn ? Saving::OnDevice : Saving::PutOff;
  if (now == saving_ || !IsActive()) return;
  Log::Info("<color=orange> TOGGLE SAVEGAME: {0} ****************************************** </color>", on);
  saving_ = now;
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

void SaveGameManager::SaveGame(bool forceUpload) {
  if (!IsActive()) {
    RefreshCachedData();
    return Log::Warning("[WARNING] SaveGameManager disabled");
  }
  // The larger one stays, so a plain request can't weaken a forced one that is still waiting. This
  // relies on the values rising from No over Yes to EvenIfOff.
  asked_ = std::max(asked_, Asked::Yes);
  if (forceUpload) uploads.Want({.isForced = true});
}

void SaveGameManager::SaveGameSoftWithUpload(const std::string& reason) {
  if (!IsActive())
    return Log::Warning("[WARNING] SaveGameSoftWithUpload discarted because SaveGameManager is disabled.");
  if (cloud && cloud->IsUnderMaintenance()) return SaveGame();
  // No SaveGame is needed here: when the quiet time is over, the wish itself makes WillSave answer
  // yes.
  uploads.Want({.reason = reason}, SOFT_FORCE_ONLINE_THRESHOLD);
}

void SaveGameManager::SaveGameAndUpload(bool forceUpload, const std::string& reason, const std::string& playerId) {
  if (!IsActive()) return Log::Warning("[WARNING] SaveGameAndUpload discarted because SaveGameManager is disabled.");
  Log::Info("SaveGameAndUpload()...");
  // The game is written soon even if an earlier upload is still under way, which keeps the new
  // wish waiting.
  SaveGame();
  uploads.Want({forceUpload, reason, playerId});
}

void SaveGameManager::ForceLocalSave() {
  Log::Info("ForceLocalSave ()...");
  asked_ = Asked::EvenIfOff;
}

// Needs a current game. The listeners come last, so they see the fresh resources and player data
// and what they write is what gets saved.
void SaveGameManager::RefreshGameData() {
  GameData& game = *CurrentGame::gameData;
  QevResourcesManager* resources = QevResourcesManager::Instance;
  // The manager may work on the game's own resources; then there is nothing to copy.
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
  // The path is that of an encrypted file whatever form the bytes have; SaveFiles::Load finds the
  // form by trying. The bytes are returned even if the file can't be written.
  if (options.wantLocalSave)
    SaveFiles::Save(options.customPrefix + className, bytes, ConversionMode::CompressedAndEncrypted);
  return bytes;
}

void SaveGameManager::SaveMaintenanceBackup(const std::string& backupPrefix) {
  if (!CurrentGame::gameData || !CurrentGame::userSaveGame) return;
  SaveFileOptions options = SaveFileOptions::For(conversionMode_);
  // The prefix keeps these files apart from the usual ones, which stay as they are.
  options.customPrefix = backupPrefix;
  SaveFile("GameData", PrepareGameData(), options);
  SaveFile(*CurrentGame::userSaveGame, options);
}

bool SaveGameManager::WillSave() const {
  switch (saving_) {
    case Saving::On:
      return asked_ != Asked::No || uploads.WaitsForSave();
    case Saving::OnDevice:
      return asked_ != Asked::No;
    default:
      return asked_ == Asked::EvenIfOff;
  }
}

void SaveGameManager::PerformSave() {
  // Cleared before the records are gathered, so a request that comes up meanwhile leads to a save
  // of its own.
  bool mayBeDue = std::exchange(asked_, Asked::No) != Asked::EvenIfOff;
  // Off is not among them: GameRecovery::Replace asks for an upload and a forced save just before
  // a restart, and that save must take the wish along even if saving is off by then.
  bool isPutOff = saving_ == Saving::OnDevice || saving_ == Saving::PutOff;
  auto upload = isPutOff ? std::nullopt : uploads.Take(mayBeDue);
  if (!CurrentGame::User() || !CurrentGame::gameData) return Log::Warning("[WARNING] There is no game to save");
  // Counted before the text is taken, so that the number is part of what is written and sent.
  if (upload) ++CurrentGame::gameData->saveGameStats[upload->reason];
  isWriting_ = true;
  writeAge_ = 0;
  Text text = TakeTextOfRecords();
  // If write 7 still runs when a pause starts write 8, the answer to 7 is dropped, and that to 8
  // serves those who waited for either. An upload starts after its write has ended, even if that
  // write failed.
  WriteOnDevice(text, [this, write = ++write_, game = text.game, upload](bool works) {
    if (write != write_) return;  // another one has been written right behind it
    OnWritten(works);
    if (upload) uploads.Send(game, *upload, [this, write](bool success) { OnUploaded(write, success); });
  });
}

// Needs a user and a game. The stamps come before the serializing so that they are in the text.
// From here on the background works with these strings and never with the live records.
SaveGameManager::Text SaveGameManager::TakeTextOfRecords() {
  RefreshCachedData();
  UserInfo& user = *CurrentGame::User();
  user.SetLastTimeWriteLocalUtc(CurrentGame::ServerTime());
  user.OnSave();
  auto device = std::make_shared<std::string>(QevSerializator<UserLocalData>::Serialize(*CurrentGame::userSaveGame));
  return {std::make_shared<std::string>(PrepareGameData()), device};
}

// The one file with both records comes first: a save counts from the moment at which it is in place.
void SaveGameManager::WriteOnDevice(const Text& text, std::function<void(bool)> done) {
  auto works = std::make_shared<bool>(false);
  auto write = [works, text, options = SaveFileOptions::For(conversionMode_)] {
    std::string error;
    *works = Files::Write(GameFile::Path(), GameFile::Join(*text.game, *text.device), &error);
    // Without the joint file the separate ones are left alone, so they don't get ahead of it.
    if (!*works) return Log::Error("[ERROR] The game can't be saved: {0}", error);
    SaveFile("GameData", *text.game, options);
    SaveFile("UserLocalData", *text.device, options);
  };
  // The manager may be gone when the write ends; self is asked first because done works on it. The
  // result is shared, as one thread sets it and the other reads it afterwards.
  Background::Run(write, [self = Ref(this), works, done] {
    if (self && done) done(*works);
  });
}

void SaveGameManager::OnWritten(bool works) {
  isWriting_ = false;
  if (works) {
    Log::Info("<color=green>UserLocalData Saved</color>");
    Log::Info("<color=green>GameData Saved</color>");
    Answer(whenWritten_, write_);
  }
  // Reports changes only. The first failure finds false and works is false: equal, so it is told.
  // A second one finds true and stays silent; the next success finds true again and tells that it
  // is over.
  if (std::exchange(isFailing_, !works) == works) OnSavingFails(isFailing_);
}

void SaveGameManager::OnUploaded(int write, bool success) {
  if (success) {
    SaveGame();  // with the upload's date
    // Only those whose write this upload contained are answered; later ones go on waiting.
    Answer(whenUploaded_, write);
  }
  UploadCompleteHandler(success);
}

// With waiting writes 3, 5 and 4, an answer for 4 calls 3 and 4 and keeps 5. They are moved out
// before the first call, because a callback may add to the same list. The order among them is not
// kept.
void SaveGameManager::Answer(std::vector<Awaited>& all, int write) {
  auto later = std::partition(all.begin(), all.end(), [&](auto& a) { return a.write <= write; });
  std::vector<Awaited> reached(std::make_move_iterator(all.begin()), std::make_move_iterator(later));
  all.erase(all.begin(), later);
  for (const Awaited& awaited : reached) awaited.then();
}

void SaveGameManager::OnEveryFrame() {
  float step = World::Get().screen.step;
  uploads.OnFrame(step);
  writeAge_ += step;
  // Only the flag is given up, so that new saves can start. The write itself isn't stopped, and
  // its late answer still counts as long as no newer write has begun.
  if (isWriting_ && writeAge_ >= IS_SAVING_TIMEOUT) {
    Log::Error("[ERROR] Resetting IsSaving because it was set to true during a long time!");
    isWriting_ = false;
  }
  // The retry is a forced save, so it gets through even while saving is put off.
  if (isFailing_ && IsActive() && !isWriting_ && writeAge_ >= TIME_TO_RETRY_AFTER_WRITE_ERROR) ForceLocalSave();
  // Somebody waits for the server, and no other save may come for long. Not while it is out of reach: each try writes
  // the whole game.
  bool isOnItsWay = IsSaving() || uploads.HasWish();
  if (!whenUploaded_.empty() && !isOnItsWay && uploads.SecondsLeftToUpload() <= 0 && cloud && cloud->IsReady())
    uploads.Want({.isForced = true});
  // Last in the frame, so that what was asked for above is served at once, and never beside a
  // write that is still awaited.
  if (WillSave() && !isWriting_) PerformSave();
}

void SaveGameManager::DownloadByUploadId(const std::string& uploadId, Reply<std::shared_ptr<GameData>> answer) {
  if (uploadId.empty() || !cloud) {
    Log::Error("[ERROR] Can't download file without uploadId");
    return Background::OnMainThread([answer] { answer(nullptr); });
  }
  cloud->DownloadSaveGameByUploadId(uploadId, {[uploadId, answer](bool isCurrent, const std::string& text) {
                                      if (text.empty())
                                        Log::Error("[EROR] Can't download save game with upload id: {0} ", uploadId);
                                      // Null stands for an empty answer as well as for text that
                                      // can't be read, so the caller has one case to check.
                                      answer(text.empty() ? nullptr
                                             : isCurrent  ? QevSerializator<GameData>::Deserialize(text)
                                                          : cloud->ReadOlderSave(text));
                                    }});
}
