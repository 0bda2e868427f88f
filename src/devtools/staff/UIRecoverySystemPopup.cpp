/*
 * Finds a player's file, asks the server for his snapshots and lists them, each tried out first so
 * that a damaged one can only be looked at. A sound one can be put back into the loaded file,
 * edited, or sent to the player in a letter. Answers and buttons may come after another player was
 * chosen, so both compare the file they began with to player_. What is edited changes the rows in
 * memory alone.
 */
#include "devtools/staff/UIRecoverySystemPopup.h"

#include "data/player/CurrentGame.h"
#include "data/player/NewPlayer.h"
#include "data/serialization/CompactSave.h"
#include "data/storage/GameRecovery.h"
#include "devtools/staff/OnlineMessagingMenu.h"
#include "devtools/staff/StaffDesk.h"
#include "devtools/staff/UIRecoveryEditPanel.h"
#include "devtools/staff/UsersMaintenanceOperationsMenu.h"
#include "engine/base/log.h"
#include "engine/base/plain_text.h"
#include "engine/input/keyboard.h"
#include "online/server/SnapshotRequests.h"

void UIRecoverySystemPopup::Open() {
  Panel::Open({"Save recovery", [popup = std::make_shared<UIRecoverySystemPopup>()] { return popup->Rows(); }});
}

// For a file that is open already: no id is asked for, and the page opens only when the snapshots
// have come. The id is read before the file is moved.
void UIRecoverySystemPopup::OpenOf(std::shared_ptr<PlayerFile> player) {
  auto popup = std::make_shared<UIRecoverySystemPopup>();
  popup->targetPlayerId_ = player->id;
  popup->player_ = std::move(player);
  popup->isFileBelow_ = true;
  popup->RefreshRows([popup] { StaffDesk::Open({"Save recovery", [popup] { return popup->Rows(); }}); });
}

// What is shown is never another one's.
void UIRecoverySystemPopup::OnIDChanged(const std::string& id) {
  // Writing the same id again keeps the rows; another one drops them together with the file.
  if (id == targetPlayerId_) return;
  targetPlayerId_ = id;
  DestroyAllRows();
}

void UIRecoverySystemPopup::DestroyAllRows() {
  rows_.clear();
  wasRead_ = false;
  player_ = nullptr;
}

void UIRecoverySystemPopup::OnFindButton() {
  // With player_ null, a button of the old rows ends in Still's fault until the new file is there.
  DestroyAllRows();
  PlayerFile::Load(targetPlayerId_, [popup = shared_from_this()](std::shared_ptr<PlayerFile> player) {
    if (popup->targetPlayerId_ != player->id) return;  // another one is looked for meanwhile
    popup->player_ = std::move(player);
    popup->RefreshRows();
  });
}

void UIRecoverySystemPopup::RefreshRows(std::function<void()> then) {
  if (!player_) return;  // another one is looked for meanwhile
  StaffDesk::Get().Ask(GetRecoveryData{player_->id},
                       [popup = shared_from_this(), player = player_, then](const GetRecoveryData::Answer& answer) {
                         // Compares the files themselves and not their ids, so an answer for a
                         // file that has been replaced is dropped, and then isn't called.
                         if (popup->player_ != player) return;
                         popup->rows_.clear();
                         popup->wasRead_ = true;
                         for (const OnlineMessageRecoveryData& record : answer.snapshots) {
                           // Read only to see whether it can be; the game is thrown away. A reset
                           // record holds no game and isn't tried.
                           GameData read;
                           std::string fault;
                           if (!record.IsReset() && !CompactSave::Deserialize(record.d, read, &fault)) {
                             // An empty fault means a sound record in Keep and RowOf, so a failure
                             // without words needs some.
                             if (fault.empty()) fault = "it can't be read";
                             Log::Error("[ERROR] Validation failed! {0}", fault);
                           }
                           popup->rows_.push_back({record, fault});
                         }
                         then();
                       });
}

// The row is found by t, as the other fields may have been edited. Nothing goes to the server: the
// next RefreshRows brings back what it has.
void UIRecoverySystemPopup::Keep(const OnlineMessageRecoveryData& record) {
  for (UIRecoverySystemItem& item : rows_)
    if (item.fault.empty() && item.data.t == record.t) item.data = record;
}

void UIRecoverySystemPopup::MarkSent(const OnlineMessageRecoveryData& record) {
  // All fields have to agree, not just t: a row that was edited after the sending holds something
  // else and stays unsent.
  for (UIRecoverySystemItem& item : rows_)
    if (SameFields(item.data, record)) item.data.wasSent = true;
}

std::vector<Panel::Row> UIRecoverySystemPopup::Rows() {
  auto popup = shared_from_this();
  std::vector<Panel::Row> rows;
  if (!isFileBelow_)
    rows.push_back({.label = "Player ID",
                    .value = [popup] { return popup->targetPlayerId_; },
                    .buttons = {{"Find", [popup] { popup->OnFindButton(); }, "findButton"}},
                    .write = [popup](const std::string& id) { popup->OnIDChanged(id); },
                    .name = "targetPlayerId"});
  for (size_t i = 0; i < rows_.size(); ++i) {
    rows.push_back(RowOf(i));
    for (const std::string& line : rows_[i].data.changeLog) rows.push_back({.label = line, .isDark = true});
  }
  // Without wasRead_ this would also be said before anybody was looked for.
  if (wasRead_ && rows_.empty()) rows.push_back({.label = "There is none", .name = "noDataText"});
  if (!rows_.empty())
    rows.push_back({"", {}, {{"Purge uploaded files", [popup, player = player_] {
                                popup->OnPurgeButton(popup->Still(player));
                              }}}});
  return rows;
}

// A row that is pressed may have been another player's.
std::shared_ptr<PlayerFile> UIRecoverySystemPopup::Still(const std::shared_ptr<PlayerFile>& player) const {
  if (player_ != player) throw Cheats::Fault{"another player is looked for meanwhile"};
  return player;
}

Panel::Row UIRecoverySystemPopup::RowOf(size_t index) {
  auto popup = shared_from_this();
  // Remembers the file for which the row was made and checks it at the press, not now.
  auto his = [popup, player = player_] { return popup->Still(player); };
  const UIRecoverySystemItem& item = rows_[index];
  const OnlineMessageRecoveryData& record = item.data;
  std::string numbers = record.ToString();
  constexpr std::string_view NO_PRESTIGE = "Prestige: 0  ";
  // Takes out a prestige of 0 and nothing else: "Prestige: 10  " doesn't contain the words looked
  // for and stays.
  if (size_t at = numbers.find(NO_PRESTIGE); at != std::string::npos) numbers.erase(at, NO_PRESTIGE.size());
  // FromUnix is given whole seconds, and t counts in thousandths: 90500 becomes 90.
  Panel::Row row{DateTime::FromUnix(record.t / 1000).ToLocal().Format("dddd, dd MMMM yyyy HH:mm:ss") + "\n" + numbers};
  row.buttons = {
      {"Data", [=] {
         Panel::Open({"Data", [text = record.d.empty() ? "<EMPTY>" : record.d] {
                        return std::vector<Panel::Row>{
                            {Counted(text.size(), "letter"), {}, {{"Copy", [text] { Clipboard::Set(text); }}}}, {text}};
                      }});
       }}};
  // Returns before the other buttons are added, so a damaged record can be read and copied but not
  // put back, edited or sent.
  if (!item.fault.empty()) {
    row.value = [fault = item.fault] { return "[ERROR] damaged: " + fault; };
    return row;
  }
  // These lambdas copy the record, though it is a reference here. They may run after rows_ was
  // filled anew, when the reference would lead nowhere.
  row.buttons.push_back({"Put back", [=] { popup->OnPutBack(his(), record); }});
  row.buttons.push_back({"Edit", [=] { UIRecoveryEditPanel::Open(popup, his(), record); }});
  if (record.wasSent)
    row.value = [] { return std::string("sent"); };
  else
    row.buttons.push_back({"Send", [=] { AskAndSend(his(), record, [=] { popup->MarkSent(record); }); }});
  return row;
}

// Into his file, where it can be looked at until it is sent.
void UIRecoverySystemPopup::OnPutBack(std::shared_ptr<PlayerFile> player, const OnlineMessageRecoveryData& record) {
  // If Restored throws, the file keeps what it had.
  player->now = Restored(*player, record);
  // The file's page lies right below when the popup came from OpenOf; otherwise it has to be
  // opened.
  if (isFileBelow_) return Panel::Back();
  UsersMaintenanceOperationsMenu::OpenFile(player);
}

void UIRecoverySystemPopup::OnPurgeButton(std::shared_ptr<PlayerFile> player) {
  // Asks before and not now: a city that was put back but not sent is only in now, and doesn't
  // count.
  if (!player->before.HasCity()) throw Cheats::Fault{"they are all that is left of his city"};
  Panel::Confirm(
      "None of these can be put back any more. The city that he plays stays", [popup = shared_from_this(), player] {
        Log::Info("Sending purge request to: {0}", player->id);
        // The player was fixed when the button was pressed, so the purge is his even if another is
        // looked for before the answer to the question. RefreshRows then reads the rows of whoever
        // is shown.
        StaffDesk::Get().Change(PurgeUploadedFiles{player->id}, [popup](const auto&) { popup->RefreshRows(); });
      });
}

// Lays a record over a copy of what the player has now; his file is left alone. Besides the pages
// that show the result, Send calls it just for its faults.
PlayerRecords UIRecoverySystemPopup::Restored(const PlayerFile& player, const OnlineMessageRecoveryData& record) {
  // Having no city is refused, but a damaged one goes on: it gets a new game below, for the record
  // to be read into.
  if (!player.now.HasCity() && !player.now.isDamaged) throw Cheats::Fault{"he has no city on the server"};
  PlayerRecords restored = player.now.Copy();
  if (!restored.game) restored.game = MakeNewGame();  // the rest of what can't be read is lost
  if (!restored.profile) {
    restored.profile = std::make_shared<UserInfo>();
    restored.profile->SetUserId(player.id);
  }
  // There is nothing to read over in a reset record: it means a new beginning, so it ends here.
  if (record.IsReset()) {
    PlayerFile::BeginAnew(restored);
    return restored;
  }
  std::string fault;
  if (!GameRecovery::ReadOver(*restored.game, record.d, &fault)) throw Cheats::Fault{"it is damaged: " + fault};
  // After ReadOver, so that the profile gets the values of the restored game and not those of the
  // present one.
  GameRecovery::CopyToProfile(*restored.game, *restored.profile);
  return restored;
}

void UIRecoverySystemPopup::AskAndSend(std::shared_ptr<PlayerFile> player, const OnlineMessageRecoveryData& record,
                                       std::function<void()> then) {
  const std::string& name = player->account.name;
  // Without a name, the question shows the id. The lambda holds copies of the file's pointer, the
  // record and then, since the question is answered later.
  Panel::Confirm("SEND to " + (name.empty() ? player->id : name), [=] { Send(*player, record, then); });
}

// In a letter: the player decides himself, in his own time.
void UIRecoverySystemPopup::Send(const PlayerFile& player, OnlineMessageRecoveryData record,
                                 std::function<void()> then) {
  if (!record.CanBeSent()) throw Cheats::Fault{"This item has no recovery data!"};
  // The result is dropped; a record that can't be restored throws here, before a letter is made.
  Restored(player, record);  // nobody gets a damaged one
  // Set on this method's own copy and before ToJson, so the letter says it was sent while the
  // caller's row doesn't. That one is marked by then, through MarkSent, which looks for the record
  // as it was before.
  record.wasSent = true;
  OnlineMessage message = OnlineMessagingMenu::MakeMessage(OnlineMessageType::TYPE_RECOVERY_DATA, player.id);
  // Beginning of both text keys: a reset record gets LETTER_NEW_CITY_TITLE and
  // LETTER_NEW_CITY_TEXT.
  std::string words = record.IsReset() ? "LETTER_NEW_CITY" : "LETTER_RECOVERY";
  message.titleKey = words + "_TITLE";
  message.descriptionKey = words + "_TEXT";
  message.body = ToJson(record);
  OnlineMessagingMenu::Send(message, std::move(then));
}
