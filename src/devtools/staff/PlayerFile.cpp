#include "devtools/staff/PlayerFile.h"

#include "core/scenes/SceneSignals.h"
#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "data/serialization/CompactSave.h"
#include "data/serialization/QevSerializator.h"
#include "devtools/RecordForm.h"
#include "devtools/staff/Letter.h"
#include "devtools/staff/StaffDesk.h"
#include "engine/base/log.h"
#include "engine/files/assets.h"
#include "engine/files/preferences.h"
#include "online/PackedSave.h"
#include "online/QevOnlineManager.h"
#include "online/server/SnapshotRequests.h"

namespace {
constexpr int BAN_MINUTES = 24 * 60;

std::string Days(DateTime date) { return date.IsSet() ? date.Format("yyyy-MM-dd HH:mm") : "N/A"; }

std::shared_ptr<GameData> CopyOf(const GameData& game) {
  return QevSerializator<GameData>::Deserialize(QevSerializator<GameData>::Serialize(game));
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
    if (!account.standing.ban.empty()) FromJson(account.standing.ban, *file->ban_);
    if (!file->ban_->banned) file->ban_->banMinutes = BAN_MINUTES;
    StaffDesk::Get().Ask(GetUserData{file->id_, {QevOnlineManager::USER_INFO_KEY, QevOnlineManager::SAVE_KEY}},
                         [file](const GetUserData::Answer& answer) {
                           file->Read(answer.data);
                           Preferences::SetText(StaffDesk::LAST_USER_KEY, file->id_);
                           Panel::Open({file->account_.name, [file] { return file->Rows(); }});
                         });
  });
}

void PlayerFile::Read(const std::map<std::string, std::string>& data) {
  auto text = [&](const char* key) { return data.contains(key) ? data.at(key) : ""; };
  std::string profile = text(QevOnlineManager::USER_INFO_KEY), packed = text(QevOnlineManager::SAVE_KEY);
  std::string game = packed.empty() ? "" : PackedSave::Unpack(packed);
  if (!game.empty()) {
    before_ = QevSerializator<GameData>::Deserialize(game);
    game_ = QevSerializator<GameData>::Deserialize(game);
  }
  if (!profile.empty()) {
    profileBefore_ = QevSerializator<UserInfo>::Deserialize(profile);
    profile_ = QevSerializator<UserInfo>::Deserialize(profile);
  }
}

bool PlayerFile::IsProtected() const {
  static const std::vector<std::string> whiteList = [] {
    std::vector<std::string> ids;
    FromJson(Assets::ReadText("Staff/Protected.json").value_or("[]"), ids);
    return ids;
  }();
  return account_.kind == "staff" || std::find(whiteList.begin(), whiteList.end(), id_) != whiteList.end();
}

std::vector<std::string> PlayerFile::Changes() const {
  std::vector<std::string> lines;
  if (profile_ && profileBefore_) lines = RecordForm::Changes(*profileBefore_, *profile_);
  if (game_ && before_)
    for (std::string& line : RecordForm::Changes(*before_, *game_)) lines.push_back(std::move(line));
  return lines;
}

// The state before is kept first, so that the change can be taken back.
void PlayerFile::SendChanges() {
  if (IsProtected()) throw Cheats::Fault{"this account is protected"};
  if (!game_ || !profile_) throw Cheats::Fault{"he has no city on the server"};
  if (Changes().empty()) throw Cheats::Fault{"nothing has been changed"};
  OnlineMessageRecoveryData old = OnlineMessageRecoveryData::Of(*before_, *profileBefore_);
  before_->FillExtraData(*profileBefore_);
  old.d = CompactSave::Serialize(*before_);
  old.changeLog = {"Before a change by the staff"};
  auto file = shared_from_this();
  auto sent = [file](const auto&) {
    file->ChangeStanding([](PlayerStanding& standing) { standing.takeOnline = true; });
    file->Read({{QevOnlineManager::USER_INFO_KEY, QevSerializator<UserInfo>::Serialize(*file->profile_)},
                {QevOnlineManager::SAVE_KEY, PackedSave::Pack(QevSerializator<GameData>::Serialize(*file->game_))}});
  };
  StaffDesk::Get().Change(KeepPlayerSnapshot{id_, old}, [file, sent](const auto&) {
    StaffDesk::Get().Change(
        UpdatePlayerData{
            file->id_,
            {{QevOnlineManager::USER_INFO_KEY, QevSerializator<UserInfo>::Serialize(*file->profile_)},
             {QevOnlineManager::SAVE_KEY, PackedSave::Pack(QevSerializator<GameData>::Serialize(*file->game_))}}},
        sent);
  });
}

// The rest stays as the server has it now: he may have taken a mended city since the file was opened, and would lose
// what he has done in it if he were told to take it again.
void PlayerFile::ChangeStanding(std::function<void(PlayerStanding&)> change) {
  StaffDesk::Get().Ask(GetPlayerAccount{id_}, [file = shared_from_this(), change](GetPlayerAccount::Answer account) {
    change(account.standing);
    StaffDesk::Get().Change(SetPlayerStanding{file->id_, account.standing},
                            [file, account](const auto&) { file->account_ = account; });
  });
}

void PlayerFile::Ban() {
  if (IsProtected()) throw Cheats::Fault{"this account is protected"};
  if (ban_->banReason == BanReason::BAN_REASON_NONE) throw Cheats::Fault{"choose a reason"};
  if (ban_->banMinutes <= 0) throw Cheats::Fault{"a ban lasts at least a minute"};
  ban_->banned = true;
  ban_->banType = BanType::BAN_TYPE_TEMPORAL;
  ban_->banStart = CurrentGame::ServerTime();
  ban_->remainingTime = TimeSpan::Minutes(ban_->banMinutes);
  ChangeStanding([ban = ToJson(*ban_)](PlayerStanding& standing) { standing.ban = ban; });
}

void PlayerFile::AddAccount(std::vector<Panel::Row>& rows) {
  auto file = shared_from_this();
  rows.push_back({"Player " + id_, [file] {
                    return file->account_.kind + ", came " + Days(file->account_.created) + ", last seen " +
                           Days(file->account_.lastLogin);
                  }});
  rows.push_back({"Maintenance: he has to wait",
                  [file] { return std::string(file->account_.standing.maintenance ? "yes" : "no"); },
                  {},
                  "",
                  {{"Switch", [file] {
                      bool on = !file->account_.standing.maintenance;
                      file->ChangeStanding([on](PlayerStanding& standing) { standing.maintenance = on; });
                    }}}});
}

void PlayerFile::AddBan(std::vector<Panel::Row>& rows) {
  auto file = shared_from_this();
  Place ban = Place::Of(ban_);
  rows.push_back({"Banned",
                  [file] {
                    if (file->account_.standing.ban.empty()) return std::string("no");
                    return "until " + Days(file->ban_->banStart.AddSeconds(file->ban_->banMinutes * 60.0));
                  },
                  {},
                  "",
                  {{"Ban", [file] { file->Ban(); }}, {"Lift", [file] {
                                                        file->ban_->banned = false;
                                                        file->ChangeStanding(
                                                            [](PlayerStanding& standing) { standing.ban.clear(); });
                                                      }}}});
  rows.push_back(RecordForm::FieldRow(ban, "banReason", "Reason of a ban"));
  rows.push_back(RecordForm::FieldRow(ban, "banMinutes", "Minutes of a ban"));
}

void PlayerFile::AddGame(std::vector<Panel::Row>& rows) {
  auto file = shared_from_this();
  if (!game_ || !profile_) return rows.push_back({"He has no city on the server"});
  rows.push_back({"His game",
                  [file] {
                    return Log::Fill("version {0}, headquarters {1}, {2} gladiators",
                                     {file->game_->gameVersion, std::to_string(file->game_->GetHqLevel()),
                                      std::to_string(file->game_->fighters.size())});
                  },
                  {},
                  "",
                  {{"Open", [file] { Panel::Open(RecordForm::Page("Game", Place::Of(file->game_))); }},
                   {"Visit", [file] { SceneSignals::WantsVisit.Raise(CopyOf(*file->game_), file->profile_); }},
                   {"Profile", [file] { Panel::Open(RecordForm::Page("Profile", Place::Of(file->profile_))); }}}});
  rows.push_back({"Not sent yet",
                  [count = Changes().size()] { return std::to_string(count) + " changes"; },
                  {},
                  "",
                  {{"List", [file] { Panel::Open(Lines("Changes", file->Changes())); }},
                   {"Send", [file] { file->SendChanges(); }}}});
  auto from = std::make_shared<std::string>();
  rows.push_back({"Take over another player's city",
                  {},
                  [from](const std::string& text) { *from = text; },
                  "his id",
                  {{"Take", [file, from] { file->CopyFrom(*from); }}}});
}

std::vector<Panel::Row> PlayerFile::Rows() {
  std::vector<Panel::Row> rows;
  AddAccount(rows);
  AddBan(rows);
  AddGame(rows);
  rows.push_back({"",
                  {},
                  {},
                  "",
                  {{"Snapshots", [file = shared_from_this()] { file->OpenSnapshots(); }},
                   {"Write to him", [id = id_] { Letter::OpenNew(id); }}}});
  return rows;
}

// The copy is the other one's game under this player's name; it is sent like any other change. The source stays.
void PlayerFile::CopyFrom(const std::string& playerId) {
  if (playerId.empty() || playerId == id_) throw Cheats::Fault{"that must be another player"};
  StaffDesk::Get().Ask(GetUserData{playerId, {QevOnlineManager::USER_INFO_KEY, QevOnlineManager::SAVE_KEY}},
                       [file = shared_from_this()](const GetUserData::Answer& answer) {
                         PlayerFile other;
                         other.Read(answer.data);
                         if (!other.game_ || !other.profile_) throw Cheats::Fault{"he has no city on the server"};
                         other.game_->uniqueDeviceId = file->game_->uniqueDeviceId;
                         other.game_->uploadId = file->game_->uploadId;
                         other.profile_->SetUserId(file->id_);
                         other.profile_->gameDataUploadId = file->profile_->gameDataUploadId;
                         file->game_ = other.game_;
                         file->profile_ = other.profile_;
                         StaffDesk::Tell("His city is here now; \"Send\" gives it to the player");
                       });
}

void PlayerFile::OpenSnapshots() {
  StaffDesk::Get().Ask(GetRecoveryData{id_}, [file = shared_from_this()](const GetRecoveryData::Answer& answer) {
    Panel::Open({"Snapshots", [file, all = answer.snapshots] {
                   std::vector<Panel::Row> rows;
                   for (const OnlineMessageRecoveryData& snapshot : all)
                     for (Panel::Row& row : file->SnapshotRows(snapshot)) rows.push_back(std::move(row));
                   if (rows.empty()) rows.push_back({"There is none yet"});
                   return rows;
                 }});
  });
}

PlayerFile::Game PlayerFile::ReadSnapshot(const OnlineMessageRecoveryData& snapshot) const {
  if (!game_) throw Cheats::Fault{"he has no city on the server"};
  Game restored = CopyOf(*game_);
  std::string fault;
  if (!CompactSave::Deserialize(snapshot.d, *restored, &fault)) throw Cheats::Fault{"it is damaged: " + fault};
  return restored;
}

std::vector<Panel::Row> PlayerFile::SnapshotRows(const OnlineMessageRecoveryData& snapshot) {
  auto file = shared_from_this();
  std::string notes;
  for (const std::string& line : snapshot.changeLog) notes += "  " + line;
  return {
      {Days(DateTime::FromUnix(snapshot.t / 1000)) + "  " + snapshot.ToString() + notes,
       {},
       {},
       "",
       {{"What changes",
         [=] { Panel::Open(Lines("What changes", RecordForm::Changes(*file->game_, *file->ReadSnapshot(snapshot)))); }},
        {"Take over",
         [=] {
           file->game_ = file->ReadSnapshot(snapshot);
           Panel::Back();
         }},
        {"Send as a letter", [=] { file->SendSnapshot(snapshot); }}}}};
}

// The player decides himself, in his own time.
void PlayerFile::SendSnapshot(OnlineMessageRecoveryData snapshot) {
  ReadSnapshot(snapshot);  // nobody gets a damaged one
  snapshot.wasSent = true;
  OnlineMessage message = Letter::MakeMessage(OnlineMessageType::TYPE_RECOVERY_DATA, id_);
  message.titleKey = "LETTER_RECOVERY_TITLE";
  message.descriptionKey = "LETTER_RECOVERY_TEXT";
  message.body = ToJson(snapshot);
  Letter::Send(message);
}
