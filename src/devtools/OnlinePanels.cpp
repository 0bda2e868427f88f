// The player as his server knows him: league, clan, messages, and his game as a text.
#include "data/clan_wars/ClanWarsData.h"
#include "data/pvp_events/Leaderboards.h"
#include "data/serialization/CompactSave.h"
#include "data/storage/GameRecovery.h"
#include "data/storage/SaveGameManager.h"
#include "devtools/Panel.h"
#include "devtools/RecordForm.h"
#include "devtools/ThePlayer.h"
#include "engine/base/log.h"
#include "engine/base/plain_text.h"
#include "engine/input/keyboard.h"
#include "engine/ui/words.h"
#include "flow/GameFSM.h"
#include "online/QevOnlineManager.h"
#include "rules/clans/Clan.h"
#include "rules/clans/ClanChestChallengeController.h"
#include "rules/clans/ClanHelper.h"
#include "rules/league/MultiplayerManager.h"
#include "rules/league/server/LeagueRequests.h"
#include "rules/messages/OnlineMessagesController.h"
#include "rules/shop/QevAdsManager.h"
#include "services/Analytics.h"
#include "services/Backend.h"
#include "services/Services.h"
#include "services/backend/PlayerRequests.h"
#include "windows/common/options/NotificationsPanel.h"

namespace {
// Time passes until then, for the game and for its server.
void PassUntil(DateTime when) {
  TimeSpan left = when - CurrentGame::ServerTime();
  if (left.ticks <= 0) throw Cheats::Fault{"that is over already"};
  DeviceClock::Advance(left + TimeSpan::Seconds(1));
}

int ReadPoints(const std::string& text) {
  int number;
  if (!ReadNumber(text, number) || number < 0) throw Cheats::Fault{"Failed to parse int from " + text};
  return number;
}

// ---- The game as a text

CHEAT("Copy game", "") {
  ThePlayer::Game().FillExtraData(ThePlayer::User());
  std::string text = CompactSave::Serialize(ThePlayer::Game());
  Clipboard::Set(text);
  Panel::Tell(std::to_string(text.size()) + " letters lie on the clipboard");
}
// Whatever it leaves out stays as it is.
CHEAT("Paste game", "[TEXT]") {
  ThePlayer::Game();
  std::string fault, text = words.Text("text", Clipboard::Get());
  if (!GameRecovery::DeserializeAndReload(
          text, [](const std::string& scene) { GameFSM::Instance->startUp.RestartGame(scene); }, &fault))
    throw Cheats::Fault{"no game can be read from that: " + fault};
}
CHEAT("Snapshot", "") {
  ThePlayer::Game().FillExtraData(ThePlayer::User());
  QevOnlineManager::Instance->SaveSnapshot(CompactSave::Serialize(ThePlayer::Game()), [](bool works) {
    Panel::Tell(works ? "Snapshot: Success!" : "There is no connection");
  });
}

// ---- Messages

std::string StateOf(const OnlineMessage& message) {
  return Log::Fill("{0}, {1}, until {2}", {message.seen ? "seen" : "new", message.actionPerformed ? "used" : "ready",
                                           message.dateOfExpiry.Format("dd.MM.yyyy")});
}
void SwitchFlag(OnlineMessage& message, bool OnlineMessage::*flag) {
  message.*flag ^= true;
  OnlineMessagesController::OnMessagesChanged.Raise();
  SaveGameManager::Instance->SaveGame();
}
void Delete(const std::string& id) {
  ThePlayer::Game().RemoveOnlineMessage(id);
  OnlineMessagesController::OnMessagesChanged.Raise();
  SaveGameManager::Instance->SaveGame();
}

PANEL("Messages") {
  std::vector<Panel::Row> rows{{"",
                                {},
                                {{"Get", [] { OnlineMessagesController::Instance->ForceCheckForNewOnlineMessages(); }},
                                 {"Delete old", [] {
                                    DateTime now = CurrentGame::ServerTime();
                                    for (auto& message : OnlineMessagesController::GetMessages())
                                      if (message->dateOfExpiry < now || message->actionPerformed) Delete(message->id);
                                  }}}}};
  for (auto& message : OnlineMessagesController::GetMessages())
    rows.push_back({Words::Key(message->titleKey).Get(),
                    [message] { return StateOf(*message); },
                    {{"Seen", [message] { SwitchFlag(*message, &OnlineMessage::seen); }},
                     {"Used", [message] { SwitchFlag(*message, &OnlineMessage::actionPerformed); }},
                     {"Open", [message] { Panel::Open(RecordForm::Page("Message", Place::Of(message))); }},
                     {"X", [message] { Delete(message->id); }}}});
  if (rows.size() == 1) rows[0].label = "No messages";
  return rows;
}

// ---- What the server sends by itself

std::string orderPush = "not asked";

// What it is told now, and whatever follows from that.
void AskForOrderPush(std::function<void(bool)> then) {
  orderPush = "asking ...";
  Services::Get().backend.Ask(GetUserData{{}, {NotificationsPanel::WAR_ORDERS}}, [then](const auto& result) {
    bool isOn = result.IsSuccess() && result.answer.data.contains(NotificationsPanel::WAR_ORDERS) &&
                result.answer.data.at(NotificationsPanel::WAR_ORDERS) == "True";
    orderPush = !result.IsSuccess() ? result.error.message : isOn ? "on" : "off";
    if (result.IsSuccess() && then) then(isOn);
  });
}
void SetOrderPush(bool on) {
  Services::Get().backend.Ask(UpdateUserData{{{NotificationsPanel::WAR_ORDERS, on ? "True" : "False"}}, {}},
                              [on](const auto& result) {
                                if (!result.IsSuccess()) return Panel::Tell(result.error.message);
                                orderPush = on ? "on" : "off";
                                Panel::Tell(on ? "Order Push: Enabled" : "Order Push: Disabled");
                              });
}

CHEAT("Switch order push", "") {
  AskForOrderPush([](bool isOn) { SetOrderPush(!isOn); });
}
// To see whether events arrive where they are counted.
CHEAT("Test event", "") {
  Services::Get().analytics.Send("TestEvent", {{"player", CurrentGame::UserId()}});
  Panel::Tell("Test Event: Success!");
}

// The account elsewhere that leads to this player's city, until it is taken from him.
std::string LinkedAccount() {
  auto kind = QevOnlineManager::LinkedAccount();
  return kind ? EnumName(*kind) : "none";
}
CHEAT("Unlink account", "") {
  if (!QevOnlineManager::LinkedAccount()) throw Cheats::Fault{"he is signed in with no account"};
  GameFSM::Instance->account.UnlinkAccount([](bool works) {
    if (works) Panel::CloseAll();  // the city that belongs to the device comes
  });
}

PANEL("Server") {
  return {{"Linked account",
           LinkedAccount,
           {{"Unlink",
             [] {
               Panel::Confirm("Only the device where he began will lead to this city",
                              [] { Cheats::Must("Unlink account"); });
             }}}},
          {"Orders Push",
           [] { return orderPush; },
           {{"Ask", [] { AskForOrderPush({}); }}, {"Switch", [] { Cheats::Must("Switch order push"); }}}},
          {"Rewarded video",
           [] { return std::string(QevAdsManager::IsVideoAvailable() ? "ready" : "none"); },
           {{"Show",
             [] {
               if (!QevAdsManager::IsVideoAvailable()) throw Cheats::Fault{"there is none now"};
               QevAdsManager::ShowVideo("Test");
             }}}},
          {"Test Event", {}, {{"Send", [] { Cheats::Must("Test event"); }}}},
          {"Orb request", {}, {{"Delete", [] { Cheats::Must("Delete orb request"); }}}},
          {"Clan's next war", {}, {{"Now", [] { Cheats::Must("Next war now"); }}}}};
}

// ---- The league

MultiplayerManager& TheLeague() {
  if (!MultiplayerManager::Instance) throw Cheats::Fault{"there is no league"};
  return *MultiplayerManager::Instance;
}

PANEL("League") {
  std::vector<Panel::Row> rows{
      {"Season",
       [] {
         return std::to_string(TheLeague().Score()) + " points, until " +
                TheLeague().SeasonEndDate().Format("yyyy-MM-dd HH:mm");
       },
       {{"Get", [] { TheLeague().RefreshServerData(); }},
        {"End now",
         [] {
           PassUntil(TheLeague().SeasonEndDate());
           TheLeague().RefreshServerData();
         }}}},
      Panel::Asks("Points", "100", "Post",
                  [](const std::string& text) {
                    Services::Get().backend.Ask(ReportMatch{"", "", ReadPoints(text)}, [](const auto& result) {
                      Panel::Tell(result.IsSuccess() ? "Post: Success!" : result.error.message);
                      TheLeague().RefreshServerData();
                    });
                  }),
      Panel::Asks("Elo", "0", "Set", [](const std::string& text) { Cheats::Must("League rating", {text}); }),
      {"Place in the ranking",
       {},
       {{"Ask",
         [] {
           QevOnlineManager::Instance->GetPositionInLeaderBoard(
               [](int place) { Panel::Tell("Position: " + std::to_string(place)); });
         }},
        {"Tell fame and power", [] {
           QevOnlineManager::Instance->UpdatePlayerStatistics(
               [](bool works) { Panel::Tell(works ? "Post Fame and Power: Success!" : "There is no connection"); });
         }}}}};
  for (const ShardRowData& row : TheLeague().Leaderboard()) rows.push_back({row.ToString()});
  return rows;
}

// ---- The clan

PANEL("Clan chest") {
  auto* chest = ClanChestChallengeController::Instance.Get();
  const ClanChestChallenge* challenge = chest ? chest->GetChallenge() : nullptr;
  if (!challenge) {
    Panel::Row why{chest ? EnumName(chest->GetState()) : std::string("NoClan")};
    if (!Clan::HasClan())
      why.buttons = {{"Found a clan", [] { Cheats::Must("Clan"); }}};
    else if (chest && chest->GetState() == ClanChestChallengeState::ClanWithInsufficientMembers)
      why.buttons = {{"Let a test user join", [] { Cheats::Must("Clan mates"); }}};
    return {why};
  }
  auto goals = ClanChestChallengeController::GetGoals(*challenge);
  std::vector<Panel::Row> rows{
      {EnumName(chest->GetState()),
       [end = challenge->m_endDate] { return "until " + end.Format("yyyy-MM-dd HH:mm"); },
       {{"Refresh", [chest] { chest->Initialize(); }},
        {"End now",
         [chest, end = challenge->m_endDate] {
           PassUntil(end);
           chest->Initialize();
         }},
        {"Finish clan chest",
         [chest] {
           if (!chest->FinishClanChest()) throw Cheats::Fault{"it brings nothing, or goes on"};
         }}}},
      Panel::Asks("Points", "5", "Post score",
                  [](const std::string& text) { Cheats::Must("Clan chest points", {text}); }),
      Panel::Asks("Another one", "10 20 30 2030-12-31 20:00", "Create clan chest", [](const std::string& text) {
        auto words = SplitWords(text);
        Cheats::Must("Create clan chest", {words.begin(), words.end()});
      })};
  for (size_t i = 0; i < goals.size(); ++i)
    rows.push_back({"Tier " + std::to_string(i + 1), [score = challenge->GetChallengeScore(), goal = goals[i]] {
                      return std::to_string(score) + " of " + std::to_string(goal);
                    }});
  for (auto& entry : challenge->m_leaderBoard)
    rows.push_back({entry.m_playerName, [score = entry.m_score] { return std::to_string(score); }});
  return rows;
}

// In the clan's talk; time passes when the last request was lately.
CHEAT("Ask for orbs", "COLOUR NUMBER") {
  if (!Clan::HasClan()) throw Cheats::Fault{"the player has no clan"};
  auto colour = words.Of<OrbColor>("colour");
  ClanHelper::RequestOrbs(colour, words.Number("number", 1, 24), "", [](bool works, const std::string& why) {
    Panel::Tell(works ? "The clan is asked" : Words::Key(why).Get());
  });
}
}  // namespace
