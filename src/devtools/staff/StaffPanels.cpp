// The staff's menu: players, messages, and what the server has running for everybody.
#include <set>

#include "data/pvp_events/MultiplayerEventBoardEntry.h"
#include "devtools/ThePlayer.h"
#include "devtools/staff/CampaignsManagementScene.h"
#include "devtools/staff/EventsCalendar.h"
#include "devtools/staff/MaintenanceV2.h"
#include "devtools/staff/OfferConfiguratorScene.h"
#include "devtools/staff/OnlineMessagesAdminMenu.h"
#include "devtools/staff/PlayedElsewhere.h"
#include "devtools/staff/StaffDesk.h"
#include "devtools/staff/UIRecoverySystemPopup.h"
#include "devtools/staff/UsersMaintenanceBanMenu.h"
#include "rules/events/LiveEventContentDownloader.h"
#include "rules/events/SerializableLiveEvent.h"
#include "rules/league/MultiplayerEventsController.h"

namespace {
using Events = ServerList<std::vector<SerializableLiveEvent>>;
using ArenaEvents = ServerList<std::vector<MultiplayerEventBoardEntry>>;

// Throws at the first fault. With the ids a, b, a the third insert finds "a" taken and reports it.
// An empty list passes.
template <class Records>
void CheckIds(const Records& records) {
  std::set<std::string> ids;
  for (auto& record : records) {
    if (record.id.empty()) throw Cheats::Fault{"one of them has no id"};
    if (!ids.insert(record.id).second) throw Cheats::Fault{"two have the id " + record.id};
  }
}

// One with a date that can't be read would begin at once, or never end.
void CheckBoard(const std::vector<MultiplayerEventBoardEntry>& events) {
  // Goes first, because the faults below name the event by its id.
  CheckIds(events);
  for (const MultiplayerEventBoardEntry& event : events) {
    // A date that is left empty passes; only one that is written and can't be read is refused.
    for (const std::string& date : {event.previewDate, event.startDate, event.endDate})
      if (!date.empty() && !DateTime::FromIso(date))
        throw Cheats::Fault{event.id + ": write \"" + date + "\" as year-month-day"};
    // The type has to be one that can be loaded here, or the entry would announce an event that
    // isn't there.
    if (!MultiplayerEvent::LoadEvent(event.eventType))
      throw Cheats::Fault{event.id + ": there is no event \"" + event.eventType + "\""};
  }
}

// The list has to be made shared, since it hands itself to its callbacks and lives on in them and
// in the page. The check runs in ServerList's Send before anything goes out: a fault leaves the
// server's list as it was.
void OpenBoard() {
  std::make_shared<ArenaEvents>("Events of the Arena",
                                MultiplayerEventsController::MULTIPLAYER_EVENTS_BOARD_COLLECTION_NAME,
                                [](auto& now, auto&) { CheckBoard(now); })
      ->Open();
}

// The page's rows hold the editor, which lives as long as they do. With StaffDesk::Open, an answer
// that comes late doesn't take him away from another page.
void OpenCampaigns() {
  CampaignsManagementScene::Load([](std::shared_ptr<CampaignsManagementScene> editor) {
    StaffDesk::Open({"Campaigns", [editor] { return editor->Rows(); }});
  });
}

void CheckLiveEvents(const std::vector<SerializableLiveEvent>& events) {
  CheckIds(events);
  for (const SerializableLiveEvent& event : events) {
    // The reason that IsValid leaves in why becomes the fault, with the event's id before it.
    if (std::string why; !event.IsValid(why)) throw Cheats::Fault{event.id + ":" + why};
    // All three are looked up, and the first that is missing stops the sending; an empty key is
    // let through.
    StaffDesk::MustHaveTexts({event.m_titleKey, event.m_descKey, event.m_infoKey});
  }
}

void OpenLiveEvents() {
  std::make_shared<Events>("Live events", LiveEventContentDownloader::LIVE_EVENT_COLLECTION_NAME, [](auto& now, auto&) {
    CheckLiveEvents(now);
  })->Open();
}

// Only somebody who works on the preview server and isn't playing elsewhere yet is taken there. On
// the live server, or when he is there already, a restart does it.
void SeeInTheGame() {
  if (StaffDesk::Get().IsPreview() && !PlayedElsewhere::IsElsewhere())
    PlayedElsewhere::PlayPreview();
  else
    Cheats::Must("Restart");
}

// The first two groups of rows are there for everybody, as signing in must be possible from
// outside. What follows would only end in "sign in first", so it is left out until then.
PANEL("Staff") {
  std::vector<Panel::Row> rows = PlayedElsewhere::Rows();
  for (Panel::Row& row : MaintenanceV2::Rows()) rows.push_back(std::move(row));
  if (!StaffDesk::Get().IsSignedIn()) return rows;
  rows.push_back({"Players",
                  {},
                  {{"Ban menu", [] { UsersMaintenanceBanMenu::Open(); }},
                   {"Save recovery", UIRecoverySystemPopup::Open},
                   {"Messages", [] { OnlineMessagesAdminMenu::Open(""); }}}});
  rows.push_back(
      {"What they are offered",
       {},
       {{"Campaigns", OpenCampaigns}, {"Offers", OfferConfiguratorScene::Open}, {"See it in the game", SeeInTheGame}}});
  rows.push_back({"Events",
                  {},
                  {{"Events' calendar", OpenEventsCalendar},
                   {"Live events", OpenLiveEvents},
                   {"Events of the Arena", OpenBoard}}});
  return rows;
}
}  // namespace
