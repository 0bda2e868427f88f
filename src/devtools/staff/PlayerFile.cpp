#include "devtools/staff/PlayerFile.h"

#include "data/player/NewPlayer.h"
#include "data/serialization/QevSerializator.h"
#include "devtools/RecordForm.h"
#include "devtools/staff/StaffDesk.h"

namespace {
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
    file->now = records.Copy();
    file->movedFrom.clear();
    file->before = std::move(records);
    then();
  });
}

void PlayerFile::MustBeChanged() const {
  if (Changes().empty()) throw Cheats::Fault{"nothing has been changed"};
}

void PlayerFile::MustHoldHisOwnCity() const {
  if (!movedFrom.empty()) throw Cheats::Fault{"another player's city has moved here: send it or undo that first"};
}

std::vector<std::string> PlayerFile::Changes() const {
  std::vector<std::string> lines = ChangesOf(before, now);
  if (lines.empty() && before.MayHaveArrived()) lines.push_back("As it was: what has been sent may have arrived");
  return lines;
}

void PlayerFile::Send(std::function<void()> then) {
  MustBeChanged();
  now.Replace(before, {.movedFrom = movedFrom}, [file = shared_from_this(), then, sent = now.Copy(), from = movedFrom] {
    if (file->movedFrom == from) file->movedFrom.clear();
    file->before = sent;                                // what has been changed since is not
    if (!file->now.HasCity()) file->now = sent.Copy();  // it was undone, and what he had can't be read
    then();
  });
}

void PlayerFile::MoveFrom(const std::string& playerId, std::function<void()> then) {
  if (playerId.empty() || playerId == id) throw Cheats::Fault{"that must be another player"};
  auto file = shared_from_this();
  StaffDesk::Get().Ask(GetPlayerAccount{playerId}, [=](const GetPlayerAccount::Answer& account) {
    if (!account.standing.maintenance) throw Cheats::Fault{"The source player needs to be in Maintenance mode"};
    PlayerRecords::Read(playerId, [=](PlayerRecords other) {
      if (!other.HasCity()) throw Cheats::Fault{"he has no city on the server"};
      other.game->uniqueDeviceId = file->now.game->uniqueDeviceId;
      other.game->uploadId = file->now.game->uploadId;
      other.profile->SetUserId(file->id);
      other.profile->gameDataUploadId = file->now.profile->gameDataUploadId;
      file->now.game = other.game;
      file->now.profile = other.profile;
      file->movedFrom = playerId;
      then();
    });
  });
}

void PlayerFile::BeginAnew(PlayerRecords& records) {
  records.game = MakeNewGameInPlaceOf(*records.game);
  records.profile->ResetForOnline();
}
