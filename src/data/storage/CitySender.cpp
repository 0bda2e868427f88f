/*
 * Sends the saved game to the server, one upload at a time. Want() notes that one is due and lets
 * a quiet time run, Take() hands the wish over when a save may go, and Send() uploads it. Success,
 * failure and timeout all finish in End(), which tells the caller. OnFrame() has to run regularly,
 * as it moves both the quiet time and the timeout on.
 */
#include "data/storage/CitySender.h"

#include "data/player/CurrentGame.h"
#include "data/player/UserInfo.h"
#include "data/storage/SaveGameManager.h"
#include "engine/base/log.h"

void CitySender::Want(const Wish& wish, float quietSeconds) {
  // A waiting wish whose quiet time is over stays due at once, whatever comes later. Otherwise the
  // new quiet time replaces the old: after 3 of 5 seconds, another wish for 5 starts them again.
  bool isUrgent = wish_ && quietSeconds_ <= 0;
  quietSeconds_ = isUrgent ? 0 : quietSeconds;
  if (!wish_) wish_ = Wish{.reason = "Timer"};
  // Wishes merge into one: force sticks once asked for, while a later reason or player replaces
  // the earlier unless empty.
  wish_->isForced |= wish.isForced;
  if (!wish.reason.empty()) wish_->reason = wish.reason;
  if (!wish.playerId.empty()) wish_->playerId = wish.playerId;
  // One that does not get there is due with a later save.
  ForgetStamp();
  SetSecondsLeftToUpload(quietSeconds_);
}

std::optional<CitySender::Wish> CitySender::Take(bool mayBeDue) {
  if (IsSending()) return std::nullopt;
  const CloudSaves* cloud = SaveGameManager::cloud;
  bool isDue = SecondsLeftToUpload() <= 0 && IsStampModified() && !(cloud && cloud->IsUnderMaintenance());
  if (mayBeDue && isDue) Want({});
  if (!WaitsForSave()) return std::nullopt;
  // The wish is taken out before the cloud is asked, so an unwelcome one is dropped here. Without
  // a cloud it goes on, and Send() reports the failure.
  std::optional<Wish> wish = std::exchange(wish_, std::nullopt);
  return wish->isForced || !cloud || cloud->IsUploadWelcome() ? wish : std::nullopt;
}

void CitySender::Send(std::shared_ptr<const std::string> game, const Wish& wish, std::function<void(bool)> then) {
  // Must exist before the checks below, because End() calls the callback stored in it.
  upload_ = std::make_unique<Upload>();
  upload_->then = std::move(then);
  CloudSaves* cloud = SaveGameManager::cloud;
  UserInfo* user = CurrentGame::User();
  if (CurrentGame::isStartingUp || !cloud || !user) {
    Log::Warning(
        "[WARNING] Can't save online because context isn't valid. Init running? {0} OnlineManager Is Ready? {1} "
        "Savegame is null? ",
        CurrentGame::isStartingUp, cloud && cloud->IsReady());
    return End(false);
  }
  Log::Info("<color=green> Starting ONLINE save game</color>");
  // The profile that goes along has the date. The player's own gets it with the answer: the game may end before, or he
  // may have taken another city, which has its own.
  const DateTime now = CurrentGame::ServerTime(), before = user->lastTimeWriteOnlineUtc;
  const bool hadBeenUploaded = user->hasEverBeenUploaded;
  auto hear = [this, now, before](bool success) {
    UserInfo* user = CurrentGame::User();
    if (success && user && user->lastTimeWriteOnlineUtc == before) user->SetLastTimeWriteOnlineUtc(now);
    End(success);
  };
  user->SetLastTimeWriteOnlineUtc(now);
  cloud->UploadSaveGame(game, wish.isForced, wish.playerId, {upload_.get(), hear});
  // Put back right after the call, so UploadSaveGame has to take its copy of the profile before it
  // returns.
  user->lastTimeWriteOnlineUtc = before;
  user->hasEverBeenUploaded = hadBeenUploaded;
}

void CitySender::End(bool success) {
  // Taken out first, so the callback at the end may start another upload without destroying the
  // one it belongs to.
  std::unique_ptr<Upload> ended = std::move(upload_);
  if (success) {
    Log::Info("<color=green> Save SUCCESFULLY uploaded.</color>");
    OnUploaded();
  } else {
    Log::Warning("[WARNING] Couldn't upload GameData: {0}", success);
    SetSecondsLeftToUpload(TIME_TO_RETRY_AFTER_UPLOAD_ERROR);
  }
  ended->then(success);
}

void CitySender::OnFrame(float step) {
  quietSeconds_ -= step;
  // The upload's time is added up within the condition, and only while there is one.
  if (!upload_ || (upload_->seconds += step) < IS_UPLOADING_TIMEOUT) return;
  Log::Error("ERROR] Resetting is IsUploading beacause it was set to true during a long time");
  End(false);
}
