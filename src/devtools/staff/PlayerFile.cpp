#include "devtools/staff/PlayerFile.h"

#include "core/scenes/SceneSignals.h"
#include "data/player/CurrentGame.h"
#include "data/player/NewPlayer.h"
#include "data/serialization/CompactSave.h"
#include "data/serialization/QevSerializator.h"
#include "data/storage/GameRecovery.h"
#include "devtools/RecordForm.h"
#include "devtools/staff/Bans.h"
#include "devtools/staff/Letter.h"
#include "devtools/staff/PlayedElsewhere.h"
#include "devtools/staff/StaffDesk.h"
#include "engine/base/log.h"
#include "engine/base/plain_text.h"
#include "engine/files/preferences.h"
#include "online/server/SnapshotRequests.h"

namespace {
constexpr int TRAINING = 5;

std::string Days(DateTime date) { return date.IsSet() ? date.Format("yyyy-MM-dd HH:mm") : "N/A"; }

std::shared_ptr<GameData> CopyOf(const GameData& game) {
  return QevSerializator<GameData>::Deserialize(QevSerializator<GameData>::Serialize(game));
}

// As the same player, on the same device.
void BeginAnew(PlayerRecords& records) {
  auto fresh = MakeNewGame();
  fresh->uniqueDeviceId = records.game->uniqueDeviceId;
  fresh->uploadId = records.game->uploadId;
  records.game = fresh;
  records.profile->lvl = records.profile->xp = records.profile->playerPower = 0;
}

Panel Lines(const std::string& title, const std::vector<std::string>& lines) {
  return {title, [lines] {
            std::vector<Panel::Row> rows;
            for (const std::string& line : lines) rows.push_back({line});
            if (rows.empty()) rows.push_back({"Nothing is other"});
            return rows;
          }};
}
}  // namespace

void PlayerFile::Open(const std::string& playerId) {
  auto file = std::make_shared<PlayerFile>();
  file->id_ = playerId;
  StaffDesk::Get().Ask(GetPlayerAccount{playerId}, [file](const GetPlayerAccount::Answer& account) {
    file->account_ = account;
    file->Read([file] {
      Preferences::SetText(StaffDesk::LAST_USER_KEY, file->id_);
      Panel::Open({.title = file->account_.name,
                   .rows = [file] { return file->Rows(); },
                   .unsent = [file] { return StaffDesk::Unsent(file->Changes().size()); }});
    });
  });
}

void PlayerFile::ReadAccount() {
  StaffDesk::Get().Ask(GetPlayerAccount{id_}, [file = shared_from_this()](const GetPlayerAccount::Answer& account) {
    file->account_ = account;
  });
}

void PlayerFile::Read(std::function<void()> then) {
  PlayerRecords::Read(id_, [file = shared_from_this(), then](PlayerRecords records) {
    file->now_ = records.Copy();
    file->before_ = std::move(records);
    file->movedFrom_.clear();
    file->notes_.clear();
    then();
  });
}

bool PlayerFile::IsProtected() const { return account_.kind == "staff" || Bans::IsProtected(id_); }

std::vector<std::string> PlayerFile::Changes() const { return Changes(before_, now_); }
std::vector<std::string> PlayerFile::Changes(const PlayerRecords& before, const PlayerRecords& after) {
  std::vector<std::string> lines;
  if (!before.HasCity() || !after.HasCity()) return lines;
  lines = RecordForm::Changes(*before.profile, *after.profile);
  for (std::string& line : RecordForm::Changes(*before.game, *after.game)) lines.push_back(std::move(line));
  return lines;
}

void PlayerFile::SendChanges() {
  if (IsProtected()) throw Cheats::Fault{"this account is protected"};
  if (Changes().empty()) throw Cheats::Fault{"nothing has been changed"};
  now_.Replace(before_, {.movedFrom = movedFrom_}, [file = shared_from_this()] {
    file->Read([] { StaffDesk::Tell("He has it from his next start on"); });
  });
}

void PlayerFile::Play() {
  if (!Changes().empty()) throw Cheats::Fault{"send your changes first"};
  PlayedElsewhere::DoMaintenance(id_, StaffDesk::CanWrite() && !IsProtected());
}

void PlayerFile::AddAccount(std::vector<Panel::Row>& rows) {
  auto file = shared_from_this();
  rows.push_back({"Player " + id_, [file] {
                    return file->account_.kind + ", came " + Days(file->account_.created) + ", last seen " +
                           Days(file->account_.lastLogin);
                  }});
  if (now_.profile)
    rows.push_back({"Profile", [user = now_.profile] {
                      return Log::Fill("{0}, level {1}, fame {2}, plays on {3}",
                                       {user->country.empty() ? "no country" : user->country, std::to_string(user->lvl),
                                        std::to_string(user->fame), user->deviceName});
                    }});
  const auto& devices = account_.devices;
  std::string names;
  for (const auto& device : devices) names += (names.empty() ? ": " : ", ") + device.name + " " + Days(device.last);
  auto began = std::ranges::min_element(devices, {}, [](const auto& device) { return device.first.ticks; });
  bool hasChanged = began != devices.end() && began != devices.begin();
  rows.push_back({"Multi Device", [text = (devices.size() > 1 ? "yes" : "no") + names] { return text; }});
  rows.push_back({"Changed", [text = hasChanged ? "yes: before, he played on " + began->name : "no"] { return text; }});
  rows.push_back({"Maintenance: he has to wait",
                  [file] { return std::string(file->account_.standing.maintenance ? "yes" : "no"); },
                  {{"Switch", [file] {
                      PlayerRecords::SetMaintenance(file->id_, !file->account_.standing.maintenance,
                                                    [file] { file->ReadAccount(); });
                    }}}});
  rows.push_back({"Quarantine: only cheats see him in rankings",
                  [file] { return std::string(file->account_.standing.quarantine ? "yes" : "no"); },
                  {{"Switch", [file] {
                      bool on = !file->account_.standing.quarantine;
                      PlayerRecords::ChangeStanding(
                          file->id_, [on](PlayerStanding& standing) { standing.quarantine = on; },
                          [file] { file->ReadAccount(); });
                    }}}});
}

void PlayerFile::AddBan(std::vector<Panel::Row>& rows) {
  auto file = shared_from_this();
  auto read = [file] { file->ReadAccount(); };
  rows.push_back({"Banned",
                  [file] { return Bans::Describe(file->account_.standing.ban); },
                  {{"Ban",
                    [=] {
                      if (file->IsProtected()) throw Cheats::Fault{"this account is protected"};
                      Bans::Ban({file->id_}, *file->ban_, read);
                    }},
                   {"Lift", [=] { Bans::Lift({file->id_}, read); }}}});
  for (Panel::Row& row : Bans::ChoiceRows(ban_)) rows.push_back(std::move(row));
}

// Changes the copy; it is sent like any other change, or offered to the player in a letter.
Panel::Row PlayerFile::MendingRow() {
  auto file = shared_from_this();
  return {"Mend his game",
          {},
          {{"Refresh training",
            [file] {
              DateTime lost = CurrentGame::ServerTime().AddDays(1);
              for (auto& fighter : file->now_.game->fighters)
                fighter->training = TRAINING, fighter->trainingLostDate = lost;
              file->notes_.push_back("Training refreshed");
            }},
           {"Begin anew",
            [file] {
              BeginAnew(file->now_);
              file->notes_.push_back("Game reset!");
            }},
           {"Undo all", [file] { file->Read([] {}); }}}};
}

void PlayerFile::AddGame(std::vector<Panel::Row>& rows) {
  auto file = shared_from_this();
  if (!now_.HasCity()) return rows.push_back({"He has no city on the server"});
  rows.push_back({"His game",
                  [file] {
                    return Log::Fill("version {0}, headquarters {1}, {2} gladiators",
                                     {file->now_.game->gameVersion, std::to_string(file->now_.game->GetHqLevel()),
                                      std::to_string(file->now_.game->fighters.size())});
                  },
                  {{"Open", [file] { Panel::Open(RecordForm::Page("Game", Place::Of(file->now_.game))); }},
                   {"Play", [file] { file->Play(); }},
                   {"Visit", [file] { SceneSignals::WantsVisit.Raise(CopyOf(*file->now_.game), file->now_.profile); }},
                   {"Profile", [file] { Panel::Open(RecordForm::Page("Profile", Place::Of(file->now_.profile))); }}}});
  rows.push_back({"Not sent yet",
                  [count = Changes().size()] { return Counted(count, "change"); },
                  {{"List", [file] { Panel::Open(Lines("Changes", file->Changes())); }},
                   {"Offer by letter", [file] { file->SendSnapshot(file->MakeSnapshot()); }},
                   {"Send", [file] { file->SendChanges(); }}}});
  rows.push_back(MendingRow());
  auto from = std::make_shared<std::string>();
  rows.push_back({"Take over another player's city",
                  {},
                  {{"Take", [file, from] { file->CopyFrom(*from); }}},
                  [from](const std::string& text) { *from = text; },
                  "his id"});
}

std::vector<Panel::Row> PlayerFile::Rows() {
  std::vector<Panel::Row> rows;
  AddAccount(rows);
  AddBan(rows);
  AddGame(rows);
  rows.push_back(
      {"", {}, {{"Snapshots", [file = shared_from_this()] { file->OpenSnapshots(); }}, {"Write to him", [id = id_] {
                                                                                          Letter::OpenNew(id);
                                                                                        }}}});
  return rows;
}

// Somebody moves to this account: he takes his city along, and the one that he leaves is played by nobody any more.
void PlayerFile::CopyFrom(const std::string& playerId) {
  if (playerId.empty() || playerId == id_) throw Cheats::Fault{"that must be another player"};
  auto file = shared_from_this();
  StaffDesk::Get().Ask(GetPlayerAccount{playerId}, [file, playerId](const GetPlayerAccount::Answer& account) {
    if (!account.standing.maintenance) throw Cheats::Fault{"The source player needs to be in Maintenance mode"};
    PlayerRecords::Read(playerId, [file, playerId](PlayerRecords other) {
      if (!other.HasCity()) throw Cheats::Fault{"he has no city on the server"};
      other.game->uniqueDeviceId = file->now_.game->uniqueDeviceId;
      other.game->uploadId = file->now_.game->uploadId;
      other.profile->SetUserId(file->id_);
      other.profile->gameDataUploadId = file->now_.profile->gameDataUploadId;
      file->now_.game = other.game;
      file->now_.profile = other.profile;
      file->movedFrom_ = playerId;
      StaffDesk::Tell("His city is here now; \"Send\" gives it to the player");
    });
  });
}

void PlayerFile::OpenSnapshots() {
  ReadSnapshots([file = shared_from_this()] {
    Panel::Open({"Snapshots", [file] {
                   std::vector<Panel::Row> rows;
                   for (const Snapshot& snapshot : file->snapshots_) rows.push_back(file->SnapshotRow(snapshot));
                   if (rows.empty()) return std::vector<Panel::Row>{{"There is none"}};
                   rows.push_back({"", {}, {{"Purge uploaded files", [file] { file->PurgeSnapshots(); }}}});
                   return rows;
                 }});
  });
}

void PlayerFile::ReadSnapshots(std::function<void()> then) {
  StaffDesk::Get().Ask(GetRecoveryData{id_}, [file = shared_from_this(), then](const GetRecoveryData::Answer& answer) {
    file->snapshots_.clear();
    for (const OnlineMessageRecoveryData& snapshot : answer.snapshots) {
      GameData read;
      std::string fault;
      if (!snapshot.IsReset() && !CompactSave::Deserialize(snapshot.d, read, &fault) && fault.empty())
        fault = "it can't be read";
      file->snapshots_.push_back({snapshot, fault});
    }
    then();
  });
}

void PlayerFile::PurgeSnapshots() {
  if (IsProtected()) throw Cheats::Fault{"this account is protected"};
  if (!now_.HasCity()) throw Cheats::Fault{"they are all that is left of his city"};
  Panel::Confirm("None of these can be put back any more. The city that he plays stays", [file = shared_from_this()] {
    Log::Info("Sending purge request to: {0}", file->id_);
    StaffDesk::Get().Change(PurgeUploadedFiles{file->id_}, [file](const auto&) { file->ReadSnapshots([] {}); });
  });
}

PlayerRecords PlayerFile::ReadSnapshot(const OnlineMessageRecoveryData& snapshot) const {
  if (!now_.HasCity()) throw Cheats::Fault{"he has no city on the server"};
  PlayerRecords restored = now_.Copy();
  if (snapshot.IsReset()) {
    BeginAnew(restored);
    return restored;
  }
  std::string fault;
  if (!CompactSave::Deserialize(snapshot.d, *restored.game, &fault)) throw Cheats::Fault{"it is damaged: " + fault};
  GameRecovery::CopyToProfile(*restored.game, *restored.profile);
  return restored;
}

Panel::Row PlayerFile::SnapshotRow(const Snapshot& entry) {
  auto file = shared_from_this();
  const OnlineMessageRecoveryData& snapshot = entry.record;
  std::string notes;
  for (const std::string& line : snapshot.changeLog) notes += "  " + line;
  Panel::Row row{Days(DateTime::FromUnix(snapshot.t / 1000)) + "  " + snapshot.ToString() + notes};
  if (!entry.fault.empty()) {
    row.value = [fault = entry.fault] { return "[ERROR] damaged: " + fault; };
    return row;
  }
  row.buttons = {
      {"What changes", [=] { Panel::Open(Lines("What changes", Changes(file->now_, file->ReadSnapshot(snapshot)))); }},
      {"Take over", [=] {
         file->now_ = file->ReadSnapshot(snapshot);
         Panel::Back();
       }}};
  if (snapshot.wasSent)
    row.value = [] { return std::string("sent"); };
  else
    row.buttons.push_back({"Send as a letter", [=] { file->SendSnapshot(snapshot); }});
  return row;
}

OnlineMessageRecoveryData PlayerFile::MakeSnapshot() const {
  OnlineMessageRecoveryData snapshot = OnlineMessageRecoveryData::Of(*now_.game, *now_.profile);
  now_.game->FillExtraData(*now_.profile);
  snapshot.d = CompactSave::Serialize(*now_.game);
  snapshot.changeLog = notes_;
  return snapshot;
}

// The player decides himself, in his own time.
void PlayerFile::SendSnapshot(OnlineMessageRecoveryData snapshot) {
  ReadSnapshot(snapshot);  // nobody gets a damaged one
  snapshot.wasSent = true;
  OnlineMessage message = Letter::MakeMessage(OnlineMessageType::TYPE_RECOVERY_DATA, id_);
  message.titleKey = "LETTER_RECOVERY_TITLE";
  message.descriptionKey = "LETTER_RECOVERY_TEXT";
  message.body = ToJson(snapshot);
  Letter::Send(message, [file = shared_from_this()] { file->ReadSnapshots([] {}); });
}
