// The staff's menu: players, messages, and what the server has running for everybody.
#include <set>

#include "devtools/ThePlayer.h"
#include "devtools/staff/Bans.h"
#include "devtools/staff/CampaignEditor.h"
#include "devtools/staff/EventsCalendar.h"
#include "devtools/staff/Letter.h"
#include "devtools/staff/PlayedElsewhere.h"
#include "devtools/staff/PlayerFile.h"
#include "devtools/staff/StaffDesk.h"
#include "engine/files/preferences.h"
#include "rules/events/LiveEventContentDownloader.h"
#include "rules/events/SerializableLiveEvent.h"
#include "rules/league/MultiplayerEventsController.h"

namespace {
using Events = ServerList<std::vector<SerializableLiveEvent>>;

template <class Records>
void CheckIds(const Records& records) {
  std::set<std::string> ids;
  for (auto& record : records) {
    if (record.id.empty()) throw Cheats::Fault{"one of them has no id"};
    if (!ids.insert(record.id).second) throw Cheats::Fault{"two have the id " + record.id};
  }
}

auto MakeBoard() {
  return std::make_shared<ArenaEvents>("Events of the Arena",
                                       MultiplayerEventsController::MULTIPLAYER_EVENTS_BOARD_COLLECTION_NAME,
                                       [](auto& now, auto&) { CheckIds(now); });
}

void OpenPlayers(const std::string& text) {
  StaffDesk::Get().Ask(FindPlayers{text}, [text](const FindPlayers::Answer& answer) {
    Panel::Open({"Players: " + text, [players = answer.players] {
                   std::vector<Panel::Row> rows;
                   for (const FindPlayers::Found& player : players)
                     rows.push_back({player.name.empty() ? player.playerId : player.name,
                                     [player] { return player.kind + " " + player.playerId; },
                                     {{"Open", [id = player.playerId] { PlayerFile::Open(id); }}}});
                   if (rows.empty()) rows.push_back({"Nobody is called so"});
                   return rows;
                 }});
  });
}

void OpenCampaigns(const std::string& title, std::vector<Panel::Row> (CampaignEditor::*rows)()) {
  CampaignEditor::Load([=](std::shared_ptr<CampaignEditor> editor) {
    Panel::Open(
        {.title = title, .rows = [=] { return ((*editor).*rows)(); }, .unsent = [=] { return editor->Unsent(); }});
  });
}

void CheckLiveEvents(const std::vector<SerializableLiveEvent>& events) {
  CheckIds(events);
  for (const SerializableLiveEvent& event : events) {
    if (std::string why; !event.IsValid(why)) throw Cheats::Fault{event.id + ":" + why};
    StaffDesk::MustHaveTexts({event.m_titleKey, event.m_descKey, event.m_infoKey});
  }
}

void OpenLiveEvents() {
  std::make_shared<Events>("Live events", LiveEventContentDownloader::LIVE_EVENT_COLLECTION_NAME, [](auto& now, auto&) {
    CheckLiveEvents(now);
  })->Open();
}

void SeeInTheGame() {
  if (StaffDesk::Get().IsPreview() && !PlayedElsewhere::IsElsewhere())
    PlayedElsewhere::PlayPreview();
  else
    Cheats::Must("Restart");
}

Panel::Row SwitchRow(const std::string& label, std::function<std::string()> value, std::function<void()> flip) {
  return {label, std::move(value), {{"Switch", std::move(flip)}}};
}

std::string ServerName() { return StaffDesk::Get().IsPreview() ? "preview: nothing reaches the players" : "live"; }

Panel::Row AsksKey(const std::string& label, const std::string& hint, const std::string& button,
                   void (StaffDesk::*deed)(const std::string&)) {
  Panel::Row row = Panel::Asks(label, hint, button, [deed](const std::string& key) { (StaffDesk::Get().*deed)(key); });
  row.isSecret = true;
  return row;
}

std::vector<Panel::Row> SignInRows() {
  StaffDesk& desk = StaffDesk::Get();
  return {SwitchRow("Server", ServerName, [&desk] { desk.SetPreviewMode(!desk.IsPreview()); }),
          AsksKey("Who works here", "your key", "Sign in", &StaffDesk::SignIn),
          AsksKey("New on this machine", "a new key", "Take on", &StaffDesk::Employ)};
}

// Players who are known by their ids: the last one, and one who was left waiting.
void AddKnownPlayers(std::vector<Panel::Row>& rows) {
  std::string last = Preferences::GetText(StaffDesk::LAST_USER_KEY),
              locked = Preferences::GetText(PlayedElsewhere::LOCKED_KEY);
  if (!last.empty())
    rows.push_back({"Last player", [last] { return last; }, {{"Open", [last] { PlayerFile::Open(last); }}}});
  if (!locked.empty())
    rows.push_back({"He still waits for the staff",
                    [locked] { return locked; },
                    {{"Let him in", [locked] {
                        PlayerRecords::SetMaintenance(locked, false,
                                                      [] { Preferences::Delete(PlayedElsewhere::LOCKED_KEY); });
                      }}}});
}

PANEL("Staff") {
  StaffDesk& desk = StaffDesk::Get();
  std::vector<Panel::Row> rows = PlayedElsewhere::Rows();
  if (!desk.IsSignedIn()) {
    for (Panel::Row& row : SignInRows()) rows.push_back(std::move(row));
    return rows;
  }
  rows.push_back({"You are " + desk.Id(), ServerName, {{"Sign out", [] { StaffDesk::Get().SignOut(); }}}});
  rows.push_back(SwitchRow(
      "Writing", [] { return std::string(StaffDesk::CanWrite() ? "on" : "off: you only look"); },
      [] { Preferences::SetInt(StaffDesk::WRITE_KEY, !StaffDesk::CanWrite()); }));
  rows.push_back(Panel::Asks("Player", "name or id", "Find", OpenPlayers));
  AddKnownPlayers(rows);
  rows.push_back({"Many players", {}, {{"Bans", Bans::OpenMany}, {"Write a message", [] { Letter::OpenNew(""); }}}});
  rows.push_back({"What they are offered",
                  {},
                  {{"Campaigns", [] { OpenCampaigns("Campaigns", &CampaignEditor::Rows); }},
                   {"Offers", [] { OpenCampaigns("Offers", &CampaignEditor::OfferRows); }},
                   {"See it in the game", SeeInTheGame}}});
  rows.push_back({"Events",
                  {},
                  {{"Events' calendar", [] { OpenEventsCalendar(MakeBoard()); }},
                   {"Live events", OpenLiveEvents},
                   {"Events of the Arena", [] { MakeBoard()->Open(); }}}});
  return rows;
}
}  // namespace
