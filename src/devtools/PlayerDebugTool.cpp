// The player as his server knows him: name, fame and power, letters, and his game as a text.
#include "core/TimeManager.h"
#include "data/player/LiveData.h"
#include "data/serialization/CompactSave.h"
#include "data/storage/GameRecovery.h"
#include "data/storage/SaveSoon.h"
#include "devtools/Panel.h"
#include "devtools/RecordForm.h"
#include "devtools/ThePlayer.h"
#include "engine/base/letters.h"
#include "engine/base/log.h"
#include "engine/base/plain_text.h"
#include "engine/input/keyboard.h"
#include "flow/GameFSM.h"
#include "online/QevOnlineManager.h"
#include "rules/city/CityTotals.h"
#include "rules/messages/OnlineMessagesController.h"
#include "rules/messages/server/MessageRequests.h"
#include "services/Analytics.h"
#include "services/Backend.h"
#include "services/Services.h"
#include "services/backend/PlayerRequests.h"
#include "windows/common/options/NotificationsPanel.h"

namespace {
// Builds the "Player Debug" page and lends the same single object to some of the cheats at the
// end. The rows are made anew at each drawing, while the typed texts and the push setting stay in
// the object, which lives until the program ends. Changes to the profile go into the player first
// and are then saved and uploaded. Questions to the server are answered later in callbacks, which
// settle the flags and report through Panel::Tell. The game leaves as a text by way of Serialize
// and comes back through "Paste game", which restarts it.
class PlayerDebugTool {
 public:
  static constexpr const char* REASON = "MAINTENANCE";
  static PlayerDebugTool& Get() {
    static PlayerDebugTool tool;
    return tool;
  }
  std::vector<Panel::Row> DrawContent();

  // What he is told now, and whatever follows from that.
  void AskForOrderPush(std::function<void()> then = {});
  void SwitchOrderPush();
  void Serialize();
  void Snapshot();

 private:
  static void Save() { SaveAndUploadSoon(REASON); }
  static void PostToLeaderboard();
  static void GetPosition();
  static void SetOffset(const std::string& text);
  static void SetPower(int power);
  void AddProfile(std::vector<Panel::Row>& rows);
  void AddOnline(std::vector<Panel::Row>& rows);
  void AddGame(std::vector<Panel::Row>& rows);

  // gameDataBase64 is filled by Serialize or by what is written into its row; "Deserialize" reads
  // whichever came last.
  std::string deviceLog = "Test Log", gameDataBase64;
  // isSetup says that the push setting has been asked for, not that it is known. While isWaiting
  // is true, SwitchOrderPush refuses to work. orderPush counts as on until the server has
  // answered.
  bool isSetup = false, isWaiting = false, orderPush = true;
};

void PlayerDebugTool::Serialize() {
  // Comes first because it fills the very game that the next line turns into text; later would be
  // too late for this copy.
  ThePlayer::Game().FillExtraData(ThePlayer::User());
  gameDataBase64 = CompactSave::Serialize(ThePlayer::Game());
  Clipboard::Set(gameDataBase64);
  Panel::Tell(std::to_string(gameDataBase64.size()) + " letters, also on the clipboard");
}

void PlayerDebugTool::Snapshot() {
  // Made anew, so that the snapshot holds the game as it is now and not a text that was typed or
  // left over in gameDataBase64.
  Serialize();
  QevOnlineManager::Instance->SaveSnapshot(
      gameDataBase64, [](bool works) { Panel::Tell(works ? "Snapshot: Success!" : "There is no connection"); });
}

void PlayerDebugTool::PostToLeaderboard() {
  QevOnlineManager::Instance->UpdatePlayerStatistics(
      [](bool works) { Panel::Tell(works ? "Post Fame and Power: Success!" : "There is no connection"); });
}

void PlayerDebugTool::GetPosition() {
  QevOnlineManager::Instance->GetPositionInLeaderBoard(
      [](int position) { Panel::Tell("Position: " + std::to_string(position)); });
}

// "1 30 0": hours, minutes and seconds ahead of the true time.
void PlayerDebugTool::SetOffset(const std::string& text) {
  auto parts = SplitWords(text);
  Cheats::Words words({parts.begin(), parts.end()});
  int seconds = 0;
  // Each round lifts the sum by a factor of 60 before it adds the next part: "1 30 0" gives 1,
  // then 90, then 5400 seconds. A part may be negative, which sets the clock back.
  for (const char* part : {"hours", "minutes", "seconds"})
    seconds = seconds * 60 + words.Number(part, -24 * 400, 24 * 400);
  float& offset = TimeManager::Instance->devOffsetInSeconds;
  // The old offset is already in the clock, so only the difference is added; exchange stores the
  // new one and hands back the old. Going from 3600 to 5400 moves the clock by 1800, and "0 0 0"
  // takes the whole offset away again.
  DeviceClock::Advance(TimeSpan::Seconds(seconds - double(std::exchange(offset, float(seconds)))));
}

void PlayerDebugTool::SetPower(int power) {
  ThePlayer::User().OverridePlayerPower(power);
  Save();
}

void PlayerDebugTool::AddProfile(std::vector<Panel::Row>& rows) {
  rows.push_back({.label = "Name",
                  .value = [] { return ThePlayer::User().GetUserName(); },
                  .buttons = {{"Set Name", Save}},
                  .write =
                      [](const std::string& name) {
                        CityTotals::ChangeName(name);
                        Save();
                      },
                  .name = "nameToSet"});
  // liveData may be null, so it is tested before its flag is read.
  if (CurrentGame::liveData && CurrentGame::liveData->quarantine)
    rows.push_back({"<color=red>Player is Quarantined!</color>"});
  rows.push_back(Panel::Number(
      "Fame", "fameStr", [] { return ThePlayer::User().GetFame(); },
      [](int fame) {
        ThePlayer::User().OverrideFame(fame);
        Save();
      }));
  // Belongs to the row pushed just above, so no other push_back may come between. The new fame is
  // put in by the write; the button itself only saves.
  rows.back().buttons = {{"Set Fame", Save}};
  rows.push_back(Panel::Number(
      "Power", "powerStr", [] { return ThePlayer::User().playerPower; }, SetPower));
  rows.back().buttons = {{"Set Power", Save}};
  // The write and the button are separate closures that need the same text, and both outlive this
  // function, hence the shared string. Writing alone moves no clock; that waits for "Offset Time".
  auto offset = std::make_shared<std::string>();
  rows.push_back(
      {.label = "Time is ahead by",
       .value = [] { return TimeSpan::Seconds(double(TimeManager::Instance->devOffsetInSeconds)).ToString(); },
       .buttons = {{"Offset Time", [offset] { SetOffset(*offset); }}},
       .write = [offset](const std::string& text) { *offset = text; },
       .hint = "hh mm ss",
       .name = "hhStr",
       .takesWords = true});
}

// ---- What the server keeps

void PlayerDebugTool::AskForOrderPush(std::function<void()> then) {
  // isSetup is set before the answer is there, so that later drawings don't ask again, even if
  // this question fails.
  isWaiting = isSetup = true;
  Services::Get().backend.Ask(GetUserData{{}, {NotificationsPanel::WAR_ORDERS}}, [this, then](const auto& result) {
    // Cleared on success and failure alike; otherwise one failed question would block
    // SwitchOrderPush for good.
    isWaiting = false;
    if (!result.IsSuccess()) return Panel::Tell(result.error.message);
    // A player without this entry counts as switched off, and so does any text other than exactly
    // "True".
    orderPush = result.answer.data.contains(NotificationsPanel::WAR_ORDERS) &&
                result.answer.data.at(NotificationsPanel::WAR_ORDERS) == "True";
    if (then) then();
  });
}

void PlayerDebugTool::SwitchOrderPush() {
  if (isWaiting) throw Cheats::Fault{"the server has not answered yet"};
  isWaiting = true;
  // Kept apart until the server agrees. If it refuses, orderPush still has its former value and
  // the page shows that.
  bool wanted = !orderPush;
  Services::Get().backend.Ask(UpdateUserData{{{NotificationsPanel::WAR_ORDERS, wanted ? "True" : "False"}}, {}},
                              [this, wanted](const auto& result) {
                                isWaiting = false;
                                if (!result.IsSuccess()) return Panel::Tell(result.error.message);
                                orderPush = wanted;
                                Panel::Tell(wanted ? "Order Push: Enabled" : "Order Push: Disabled");
                              });
}

void SwitchFlag(OnlineMessage& message, bool OnlineMessage::*flag) {
  // The pointer to a member lets one function flip either flag; XOR with true turns it over each
  // time.
  message.*flag ^= true;
  OnlineMessagesController::OnMessagesChanged.Raise();
  SaveSoon();
}
// Here and on the server, which would send it again.
void DeleteMessage(const std::string& id) {
  // The id is copied into the callback, since the message it came from may be gone by the time the
  // answer arrives. After a failure the message stays in the game too.
  Services::Get().backend.Ask(DiscardMessage{id}, [id](const auto& result) {
    if (!result.IsSuccess()) return Panel::Tell(result.error.message);
    ThePlayer::Game().RemoveOnlineMessage(id);
    OnlineMessagesController::OnMessagesChanged.Raise();
    SaveSoon();
  });
}
// Those that are over, or of no more use.
void DeleteOldMessages() {
  DateTime now = CurrentGame::ServerTime();
  // The ids are gathered first, because DeleteMessage leads to removals from the game's messages,
  // which must not happen while they are being walked through.
  std::vector<std::string> old;
  for (auto& message : OnlineMessagesController::GetMessages())
    if (message->dateOfExpiry < now || message->actionPerformed) old.push_back(message->id);
  for (const std::string& id : old) DeleteMessage(id);
  Panel::Tell(std::to_string(old.size()) + " messages deleted");
}
void GetMessages() {
  OnlineMessagesController::Instance->ForceCheckForNewOnlineMessages();
  // Answers come in the order of their questions: this one after the messages.
  Services::Get().backend.Ask(GetOnlineMessages{}, [](const auto& result) {
    // The number is taken from the controller's list; the answer itself only tells whether the
    // question succeeded.
    Panel::Tell(result.IsSuccess() ? "Messages: " + std::to_string(OnlineMessagesController::GetMessages().size())
                                   : result.error.message);
  });
}

// The closures share ownership of the message, so an open page can still use it after it was
// removed from the game. The captions "Seen" and "Used" are settled when the row is built.
Panel::Row MessageRow(const std::shared_ptr<OnlineMessage>& message) {
  constexpr size_t ROOM = 20;  // letters
  // Cut as letters and not as bytes, so that the end never falls inside a UTF-8 sequence.
  return {ToUtf8(ToLetters(message->titleKey).substr(0, ROOM)),
          [message] { return "until " + message->dateOfExpiry.Format("yyyy-MM-dd"); },
          {{message->seen ? "Seen" : "New", [message] { SwitchFlag(*message, &OnlineMessage::seen); }},
           {message->actionPerformed ? "Used" : "Ready",
            [message] { SwitchFlag(*message, &OnlineMessage::actionPerformed); }},
           {"Open", [message] { Panel::Open(RecordForm::Page("Message", Place::Of(message))); }},
           {"X", [message] { DeleteMessage(message->id); }, "", false, "red"}}};
}

// To see whether events arrive where they are counted.
void SendTestEvent() {
  Services::Get().analytics.Send("TestEvent", {{"player", CurrentGame::UserId()}});
  Panel::Tell("Test Event: Success!");
}

void PlayerDebugTool::AddOnline(std::vector<Panel::Row>& rows) {
  rows.push_back({"Ranking", {}, {{"Post to LB", PostToLeaderboard}, {"Get LB", GetPosition}}});
  // Only the first drawing asks; until the answer comes, the row below shows "...".
  if (!isSetup) AskForOrderPush();
  rows.push_back({"Orders Push",
                  [this] {
                    return std::string(isWaiting ? "..." : orderPush ? "on" : "off");
                  },
                  {{"Switch", [this] { SwitchOrderPush(); }, "orderPush"}, {"Test Event", SendTestEvent}}});
  rows.push_back({"Messages",
                  [] { return std::to_string(OnlineMessagesController::GetMessages().size()); },
                  {{"Get Messages", GetMessages}, {"Delete Old", DeleteOldMessages}}});
  for (auto& message : OnlineMessagesController::GetMessages()) rows.push_back(MessageRow(message));
}

// ---- The game as a text

void PlayerDebugTool::AddGame(std::vector<Panel::Row>& rows) {
  rows.push_back({.label = "A line for the log",
                  .value = [this] { return deviceLog; },
                  .buttons = {{"Device Log", [this] { Log::Info(deviceLog); }}},
                  .write = [this](const std::string& text) { deviceLog = text; },
                  .name = "deviceLog"});
  rows.push_back({.label = "The game as Base64",
                  .value = [this] { return gameDataBase64; },
                  .buttons = {{"Serialize", [this] { Serialize(); }},
                              {"Deserialize",
                               [this] {
                                 // Stopped here, because "Paste game" turns to the clipboard when
                                 // it is given no text.
                                 if (gameDataBase64.empty()) throw Cheats::Fault{"there is no text to read"};
                                 Cheats::Must("Paste game", {gameDataBase64});
                               }}},
                  .write = [this](const std::string& text) { gameDataBase64 = text; },
                  .name = "gameDataBase64"});
  rows.push_back({"Copy on the server", {}, {{"Snapshot", [this] { Snapshot(); }}}});
  rows.push_back({"Heroes and their houses", {}, {{"Debug", [] { Cheats::Must("Remove heroes"); }}}});
  rows.push_back({"Asked of the clan", {}, {{"Reset Orb Requests", [] { Cheats::Must("Delete orb request"); }}}});
}

std::vector<Panel::Row> PlayerDebugTool::DrawContent() {
  // Called for its effect and not its result, ahead of the rows that read the player.
  ThePlayer::Game();
  std::vector<Panel::Row> rows;
  AddProfile(rows);
  AddOnline(rows);
  AddGame(rows);
  return rows;
}

// The lambda puts off Get() until the page is drawn, so the tool is not built along with the
// globals.
const Panel::Entry playerDebug{"Player Debug", [] { return PlayerDebugTool::Get().DrawContent(); }};

CHEAT("Copy game", "") { PlayerDebugTool::Get().Serialize(); }
// Whatever it leaves out stays as it is.
CHEAT("Paste game", "[TEXT]") {
  ThePlayer::Game();
  // Without a word the clipboard is read, where "Copy game" has put its text; the two together
  // make a round trip.
  std::string fault, text = words.Text("text", Clipboard::Get());
  if (!GameRecovery::DeserializeAndReload(
          text, [](const std::string& scene) { GameFSM::Instance->startUp.RestartGame(scene); }, &fault))
    throw Cheats::Fault{"no game can be read from that: " + fault};
}
CHEAT("Snapshot", "") { PlayerDebugTool::Get().Snapshot(); }
CHEAT("Switch order push", "") {
  // The setting is fetched first, since the starting value of orderPush is only an assumption and
  // the switch turns over what is known. It runs inside the callback, after isWaiting was cleared;
  // called right away it would throw.
  PlayerDebugTool::Get().AskForOrderPush([] { PlayerDebugTool::Get().SwitchOrderPush(); });
}
CHEAT("Test event", "") { SendTestEvent(); }
}  // namespace
