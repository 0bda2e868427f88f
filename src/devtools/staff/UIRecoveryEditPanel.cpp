/*
 * Edits a snapshot in two forms: restored_ is the whole game and profile that the buttons change,
 * data_ the compact record that can be sent. Save writes the first into the second and gives it to
 * the popup, whose list then shows it; Send passes data_ to the popup's AskAndSend. anyChanges_
 * tells that the two differ, and while it is set there is no way to send.
 */
#include "devtools/staff/UIRecoveryEditPanel.h"

#include "data/player/CurrentGame.h"
#include "data/serialization/CompactSave.h"
#include "devtools/staff/StaffDesk.h"
#include "engine/base/log.h"

namespace {
constexpr int TRAINING = 5;
// A game that has no such resource counts as 0.
int HardCoinsOf(const GameData& game) {
  for (auto& [name, amount] : game.resources)
    if (name == "HARD_COIN") return amount;
  return 0;
}
}  // namespace

void UIRecoveryEditPanel::Open(std::shared_ptr<UIRecoverySystemPopup> popup, std::shared_ptr<PlayerFile> player,
                               const OnlineMessageRecoveryData& record) {
  auto editor = std::make_shared<UIRecoveryEditPanel>();
  // Must come before player is moved away below. It throws when the record is damaged, and then no
  // page opens.
  editor->restored_ = UIRecoverySystemPopup::Restored(*player, record);
  editor->popup_ = std::move(popup);
  editor->player_ = std::move(player);
  editor->data_ = record;
  editor->changeLog_ = record.changeLog;
  Panel::Open({.title = "Edit",
               .rows = [editor] { return editor->Rows(); },
               .unsent = [editor] { return editor->anyChanges_ ? "UNSAVED CHANGES! They are" : ""; }});
}

std::vector<Panel::Row> UIRecoveryEditPanel::Rows() {
  auto editor = shared_from_this();
  std::vector<Panel::Row> rows{
      {.label = data_.ToString() + "\n" +
                Log::Fill("<color=#eaacfbff>Gems: {0}</color>", {std::to_string(HardCoinsOf(*restored_.game))}),
       .name = "label1",
       .isDark = true}};
  for (const std::string& line : changeLog_) rows.push_back({.label = line, .name = "changeLogText", .isDark = true});
  rows.push_back(
      {"", {}, {{"Refresh training", [editor] { editor->OnRefreshTrainingButton(); }}, {"Reset game", [editor] {
                                                                                          editor->OnResetGameButton();
                                                                                        }}}});
  Panel::Row ends{""};
  // One of three: "Save" while something is unsaved, "Send" once it is saved, and the word "sent"
  // after that.
  if (anyChanges_) ends.buttons.push_back({"Save", [editor] { editor->OnSaveButton(); }, "saveButton"});
  if (!anyChanges_ && !data_.wasSent)
    ends.buttons.push_back({"Send", [editor] { editor->OnSendButton(); }, "sendButton"});
  if (!anyChanges_ && data_.wasSent) ends.value = [] { return std::string("sent"); };
  rows.push_back(ends);
  return rows;
}

void UIRecoveryEditPanel::ChangeMade(const std::string& line, const char* colour) {
  std::string coloured = Log::Fill("<color={0}>{1}</color>", {colour, line});
  // Pressing the same button twice leaves one line in the log, but the change counts as unsaved
  // again.
  if (std::find(changeLog_.begin(), changeLog_.end(), coloured) == changeLog_.end()) changeLog_.push_back(coloured);
  anyChanges_ = true;
}

void UIRecoveryEditPanel::OnRefreshTrainingButton() {
  DateTime lost = CurrentGame::ServerTime().AddDays(1);
  for (auto& fighter : restored_.game->fighters) fighter->training = TRAINING, fighter->trainingLostDate = lost;
  ChangeMade("Training refreshed", "orange");
}

// Needs not be saved: there is nothing in it.
void UIRecoveryEditPanel::OnResetGameButton() {
  PlayerFile::BeginAnew(restored_);
  // The record is emptied by hand instead of through Save. Its t stays, because the popup's Keep
  // finds the row by it.
  data_.l = data_.f = data_.b = 0;
  data_.e = -1;
  data_.d.clear();
  data_.wasSent = false;
  ChangeMade("Game reset!", "red");
  // After ChangeMade, so that the log has the new line; and anyChanges_, which ChangeMade has just
  // set, is cleared after it, so that "Send" is offered at once.
  data_.changeLog = changeLog_;
  anyChanges_ = false;
  popup_->Keep(data_);
}

void UIRecoveryEditPanel::OnSaveButton() {
  // Before Serialize, so that the text is made from the game with its extra data.
  restored_.game->FillExtraData(*restored_.profile);
  std::string text = CompactSave::Serialize(*restored_.game);
  if (text.empty()) throw Cheats::Fault{"Serialize failed!"};  // and it stays unsaved
  // Of makes a wholly new record. Without the old t, Keep would find no row to put it in.
  int64_t time = data_.t;
  std::string id = data_.id;
  data_ = OnlineMessageRecoveryData::Of(*restored_.game, *restored_.profile);
  data_.d = text, data_.t = time, data_.id = id;
  data_.changeLog = changeLog_;
  anyChanges_ = false;
  popup_->Keep(data_);
}

void UIRecoveryEditPanel::OnSendButton() {
  // A copy of what is sent goes along. If he has edited and saved again before the answer, data_
  // differs from it and isn't marked as sent.
  UIRecoverySystemPopup::AskAndSend(player_, data_, [editor = shared_from_this(), sent = data_] {
    editor->popup_->MarkSent(sent);
    if (SameFields(editor->data_, sent)) editor->data_.wasSent = true;
  });
}
