/*
 * Holds a player's records twice, as the server has them and as the staff edits them, and sends
 * the edited ones whole. Load asks for the account and then reads the records, which fills both;
 * Send and MoveFrom renew the server's side only when the request has succeeded. Requests keep the
 * file alive through shared_from_this, so it must be owned by a shared_ptr, as Load makes it.
 */
#include "devtools/staff/PlayerFile.h"

#include "data/player/NewPlayer.h"
#include "data/serialization/QevSerializator.h"
#include "devtools/RecordForm.h"
#include "devtools/staff/StaffDesk.h"
#include "engine/base/log.h"

namespace {
// An empty result means that there is nothing to send, so an old city that can't be read yields a
// line of its own and can still be replaced.
std::vector<std::string> ChangesOf(const PlayerRecords& before, const PlayerRecords& after) {
  std::vector<std::string> lines;
  if (!after.HasCity()) return lines;
  if (!before.HasCity()) return {"All of it: what he has can't be read"};
  lines = RecordForm::Changes(*before.profile, *after.profile);
  for (std::string& line : RecordForm::Changes(*before.game, *after.game)) lines.push_back(std::move(line));
  return lines;
}
}  // namespace

void PlayerFile::Load(const std::string& playerId, std::function<void(std::shared_ptr<PlayerFile>)> then) {
  auto file = std::make_shared<PlayerFile>();
  file->id = playerId;
  StaffDesk::Get().Ask(GetPlayerAccount{playerId}, [file, then](const GetPlayerAccount::Answer& account) {
    file->account = account;
    file->Read([file, then] { then(file); });
  });
}

void PlayerFile::ReadAccount() {
  StaffDesk::Get().Ask(GetPlayerAccount{id},
                       [file = shared_from_this()](const GetPlayerAccount::Answer& answer) { file->account = answer; });
}

void PlayerFile::Read(std::function<void()> then) {
  PlayerRecords::Read(id, [file = shared_from_this(), then](PlayerRecords records) {
    // Copied before the move, which empties records. Edits to now leave before as it is, yet both
    // share one onServer, which Copy doesn't duplicate.
    file->now = records.Copy();
    file->before = std::move(records);
    then();
  });
}

void PlayerFile::MustBeChanged() const {
  if (Changes().empty()) throw Cheats::Fault{"nothing has been changed"};
}

std::vector<std::string> PlayerFile::Changes() const {
  std::vector<std::string> lines = ChangesOf(before, now);
  if (lines.empty() && before.MayHaveArrived()) lines.push_back("As it was: what has been sent may have arrived");
  return lines;
}

void PlayerFile::Send(std::function<void()> then) {
  MustBeChanged();
  now.Replace(before, {}, [file = shared_from_this(), then, sent = now.Copy()] {
    file->before = sent;                                // what has been changed since is not
    if (!file->now.HasCity()) file->now = sent.Copy();  // it was undone, and what he had can't be read
    then();
  });
}

void PlayerFile::MoveFrom(const std::string& playerId, std::function<void()> then) {
  PlayerRecords::Read(playerId, [=, file = shared_from_this()](PlayerRecords other) {
    PlayerRecords moved = file->now;  // which stays as it is until then: sent by itself, two would play that city
    if (!other.HasCity() || !moved.HasCity()) throw Cheats::Fault{"he has no city on the server"};
    std::string today = DeviceClock::UtcNow().ToLocal().Format("dd_MM_yyyy");
    // Saved while the city still has its old ids. Below, it takes on the user, device and upload
    // ids of the account that it comes to.
    other.SaveBackup(Log::Fill("from_{0}_to_{1}_{2}", {playerId, file->id, today}));
    other.game->uniqueDeviceId = moved.game->uniqueDeviceId;
    other.game->uploadId = moved.game->uploadId;
    other.profile->SetUserId(file->id);
    other.profile->gameDataUploadId = moved.profile->gameDataUploadId;
    moved.game = other.game;
    moved.profile = other.profile;
    moved.Replace(file->before, {.movedFrom = playerId}, [=] {
      file->before = moved;
      file->now = moved.Copy();
      then();
    });
  });
}

void PlayerFile::BeginAnew(PlayerRecords& records) {
  // Both records must be there, and the profile is reset in place, so whoever calls this should
  // hand over a copy such as now.
  records.game = MakeNewGameInPlaceOf(*records.game);
  records.profile->ResetForOnline();
}
