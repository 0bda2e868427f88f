// The staff's menu: players, messages, and what the server has running for everybody.
#include <set>

#include "data/player/CurrentGame.h"
#include "data/pvp_events/MultiplayerEventBoardEntry.h"
#include "data/shop/Campaign.h"
#include "devtools/ThePlayer.h"
#include "devtools/staff/Letter.h"
#include "devtools/staff/PlayedElsewhere.h"
#include "devtools/staff/PlayerFile.h"
#include "devtools/staff/ServerList.h"
#include "devtools/staff/StaffDesk.h"
#include "engine/files/preferences.h"
#include "rules/events/LiveEventContentDownloader.h"
#include "rules/events/SerializableLiveEvent.h"
#include "rules/league/MultiplayerEventsController.h"
#include "rules/shop/CampaignsManager.h"
#include "rules/shop/ShopOffersManager.h"

namespace {
using Campaigns = ServerList<CampaignCollection>;
using Events = ServerList<std::vector<SerializableLiveEvent>>;
using Board = ServerList<std::vector<MultiplayerEventBoardEntry>>;

template <class Records>
void CheckIds(const Records& records) {
  std::set<std::string> ids;
  for (auto& record : records) {
    if (record.id.empty()) throw Cheats::Fault{"one of them has no id"};
    if (!ids.insert(record.id).second) throw Cheats::Fault{"two have the id " + record.id};
  }
}

// A campaign with another content is drawn anew by its players, which its version tells them.
void CheckCampaigns(CampaignCollection& now, const CampaignCollection& before) {
  std::set<std::string> ids;
  for (Campaign& campaign : now.m_campaigns) {
    Campaign made = Campaign::Make(CurrentGame::ServerTime());
    for (auto field : {&Campaign::m_id, &Campaign::m_startDate, &Campaign::m_endDate})
      if ((campaign.*field).empty()) campaign.*field = made.*field;
    if (!ids.insert(campaign.m_id).second) throw Cheats::Fault{"every campaign needs an id of its own"};
    if (campaign.m_groups.empty()) throw Cheats::Fault{campaign.m_id + " has no group"};
    if (!campaign.IsStartDateValid() || !campaign.IsEndDateValid())
      throw Cheats::Fault{campaign.m_id + " has a date that can't be read"};
    if (campaign.GetEndDateTimeUtc() <= campaign.GetStartDateTimeUtc())
      throw Cheats::Fault{campaign.m_id + " ends before it begins"};
    for (CampaignGroup& group : campaign.m_groups)
      if (std::vector<ShopOfferRule> offers; campaign.m_type == CampaignTypes::Offer)
        group.m_contentIsValid = group.m_isDefaultGroup || FromJson(group.m_contentJson, offers);
    if (campaign.m_type == CampaignTypes::Offer)
      for (const CampaignGroup& group : campaign.m_groups)
        if (!group.m_contentIsValid) throw Cheats::Fault{"the offers of " + campaign.m_id + " can't be read"};
  }
  for (Campaign& campaign : now.m_campaigns)
    for (const Campaign& old : before.m_campaigns)
      if (old.m_id == campaign.m_id && old.m_version == campaign.m_version && !SameFields(old, campaign))
        ++campaign.m_version;
  ++now.m_version;
}

auto MakeCampaigns() { return std::make_shared<Campaigns>("Campaigns", CampaignsManager::KEY, CheckCampaigns); }
auto MakeBoard() {
  return std::make_shared<Board>("Events of the Arena",
                                 MultiplayerEventsController::MULTIPLAYER_EVENTS_BOARD_COLLECTION_NAME,
                                 [](auto& now, auto&) { CheckIds(now); });
}

// Offers are the content of a campaign: written here as records, kept there as text.
Panel OffersPage(std::shared_ptr<Campaigns> campaigns, size_t place,
                 std::shared_ptr<std::vector<ShopOfferRule>> offers) {
  auto keep = [=] {
    auto& all = campaigns->now->m_campaigns;
    if (place < all.size() && !all[place].m_groups.empty()) all[place].m_groups[0].m_contentJson = ToJson(*offers);
    Panel::Back();
  };
  return {"Offers", [=] {
            auto rows = RecordForm::Page("", Place::Of(offers)).rows();
            rows.insert(rows.begin(), {"", {}, {}, "", {{"Keep", keep}}});
            return rows;
          }};
}

// What can't be read is not opened, so that nobody writes over it unseen.
Panel::Row OffersRow(std::shared_ptr<Campaigns> campaigns, size_t place) {
  const Campaign& campaign = campaigns->now->m_campaigns[place];
  const std::string& text = campaign.m_groups[0].m_contentJson;
  auto offers = std::make_shared<std::vector<ShopOfferRule>>();
  std::string fault;
  if (!text.empty() && !FromJson(text, *offers, &fault))
    return {campaign.m_descriptiveName, [fault] { return "can't be read: " + fault; }};
  return {campaign.m_descriptiveName,
          [offers] { return std::to_string(offers->size()) + " offers"; },
          {},
          "",
          {{"Open", [=] { Panel::Open(OffersPage(campaigns, place, offers)); }}}};
}

void AddOfferCampaign(Campaigns& campaigns) {
  Campaign made = Campaign::Make(CurrentGame::ServerTime());
  made.m_type = CampaignTypes::Offer;
  made.m_descriptiveName = "Offers";
  made.m_isRunning = true;
  made.m_groups = {{"All", 1, false, "[]", true}};
  campaigns.now->m_campaigns.push_back(made);
}

void OpenOffers(std::shared_ptr<Campaigns> campaigns) {
  Panel::Open(
      {"Offers", [campaigns] {
         std::vector<Panel::Row> rows{campaigns->SendRow()};
         auto& all = campaigns->now->m_campaigns;
         for (size_t i = 0; i < all.size(); ++i)
           if (all[i].m_type == CampaignTypes::Offer && !all[i].m_groups.empty())
             rows.push_back(OffersRow(campaigns, i));
         rows.push_back({"", {}, {}, "", {{"New offer campaign", [campaigns] { AddOfferCampaign(*campaigns); }}}});
         return rows;
       }});
}

// Whatever has dates, in their order.
struct Date {
  DateTime start, end;
  std::string name;
  Place record;
};
std::vector<Date> Dates(const std::shared_ptr<Campaigns>& campaigns, const std::shared_ptr<Board>& board) {
  std::vector<Date> dates;
  DateTime now = CurrentGame::ServerTime();
  for (size_t i = 0; i < campaigns->now->m_campaigns.size(); ++i) {
    const Campaign& campaign = campaigns->now->m_campaigns[i];
    if (campaign.m_type != CampaignTypes::LiveEvent && campaign.m_type != CampaignTypes::Offer) continue;
    DateTime start = campaign.GetStartDateTimeUtc(), end = campaign.GetEndDateTimeUtc();
    if (campaign.m_weeklyCampaign) campaign.GetWeeklyStartAndEndDate(now, start, end);
    dates.push_back({start, end, campaign.m_descriptiveName + (campaign.m_isRunning ? "" : " (stopped)"),
                     Place::Of(campaigns->now).Field("m_campaigns").Item(i)});
  }
  for (size_t i = 0; i < board->now->size(); ++i) {
    const MultiplayerEventBoardEntry& entry = (*board->now)[i];
    dates.push_back({DateTime::FromIso(entry.startDate).value_or(DateTime()),
                     DateTime::FromIso(entry.endDate).value_or(DateTime()), entry.eventType,
                     Place::Of(board->now).Item(i)});
  }
  std::stable_sort(dates.begin(), dates.end(), [](const Date& a, const Date& b) { return a.start < b.start; });
  return dates;
}

void OpenCalendar() {
  auto campaigns = MakeCampaigns();
  auto board = MakeBoard();
  campaigns->Load([=] {
    board->Load([=] {
      Panel::Open({"Events' calendar", [=] {
                     std::vector<Panel::Row> rows{campaigns->SendRow(), board->SendRow()};
                     DateTime now = CurrentGame::ServerTime();
                     for (const Date& date : Dates(campaigns, board)) {
                       const char* when = date.end < now ? "over" : date.start <= now ? "now" : "to come";
                       std::string days = date.start.Format("dd.MM.yyyy") + " to " + date.end.Format("dd.MM.yyyy");
                       rows.push_back({date.name,
                                       [=] { return days + ", " + when; },
                                       {},
                                       "",
                                       {{"Open", [name = date.name, record = date.record] {
                                           Panel::Open(RecordForm::Page(name, record));
                                         }}}});
                     }
                     return rows;
                   }});
    });
  });
}

void OpenPlayers(const std::string& text) {
  StaffDesk::Get().Ask(FindPlayers{text}, [text](const FindPlayers::Answer& answer) {
    Panel::Open({"Players: " + text, [players = answer.players] {
                   std::vector<Panel::Row> rows;
                   for (const FindPlayers::Found& player : players)
                     rows.push_back({player.name.empty() ? player.playerId : player.name,
                                     [player] { return player.kind + " " + player.playerId; },
                                     {},
                                     "",
                                     {{"Open", [id = player.playerId] { PlayerFile::Open(id); }}}});
                   if (rows.empty()) rows.push_back({"Nobody is called so"});
                   return rows;
                 }});
  });
}

Panel::Row Asks(const std::string& label, const std::string& hint, const std::string& button,
                std::function<void(const std::string&)> deed) {
  auto words = std::make_shared<std::string>();
  return {label, {}, [words](const std::string& text) { *words = text; }, hint, {{button, [=] { deed(*words); }}}};
}

void OpenLiveEvents() {
  std::make_shared<Events>("Live events", LiveEventContentDownloader::LIVE_EVENT_COLLECTION_NAME, [](auto& now, auto&) {
    CheckIds(now);
  })->Open();
}

void SeeInTheGame() {
  if (StaffDesk::Get().IsPreview() && !PlayedElsewhere::IsElsewhere())
    PlayedElsewhere::PlayPreview();
  else
    Cheats::Must("Restart");
}

Panel::Row SwitchRow(const std::string& label, std::function<std::string()> value, std::function<void()> flip) {
  return {label, std::move(value), {}, "", {{"Switch", std::move(flip)}}};
}

std::string ServerName() { return StaffDesk::Get().IsPreview() ? "preview: nothing reaches the players" : "live"; }

Panel::Row AsksKey(const std::string& label, const std::string& hint, const std::string& button,
                   void (StaffDesk::*deed)(const std::string&)) {
  Panel::Row row = Asks(label, hint, button, [deed](const std::string& key) { (StaffDesk::Get().*deed)(key); });
  row.isSecret = true;
  return row;
}

std::vector<Panel::Row> SignInRows() {
  StaffDesk& desk = StaffDesk::Get();
  return {SwitchRow("Server", ServerName, [&desk] { desk.SetPreviewMode(!desk.IsPreview()); }),
          AsksKey("Sign in", "your key", "Sign in", &StaffDesk::SignIn),
          AsksKey("New on this machine", "a new key", "Take on", &StaffDesk::Employ)};
}

// Players who are known by their ids: the last one, and one who was left waiting.
void AddKnownPlayers(std::vector<Panel::Row>& rows) {
  std::string last = Preferences::GetText(StaffDesk::LAST_USER_KEY),
              locked = Preferences::GetText(PlayedElsewhere::LOCKED_KEY);
  if (!last.empty())
    rows.push_back({"Last player", [last] { return last; }, {}, "", {{"Open", [last] { PlayerFile::Open(last); }}}});
  if (!locked.empty())
    rows.push_back({"He still waits for the staff",
                    [locked] { return locked; },
                    {},
                    "",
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
  rows.push_back({"You are " + desk.Id(), ServerName, {}, "", {{"Sign out", [] { StaffDesk::Get().SignOut(); }}}});
  rows.push_back(SwitchRow(
      "Writing", [] { return std::string(StaffDesk::CanWrite() ? "on" : "off: you only look"); },
      [] { Preferences::SetInt(StaffDesk::WRITE_KEY, !StaffDesk::CanWrite()); }));
  rows.push_back(Asks("Player", "name or id", "Find", OpenPlayers));
  AddKnownPlayers(rows);
  rows.push_back({"",
                  {},
                  {},
                  "",
                  {{"Write a message", [] { Letter::OpenNew(""); }},
                   {"Events' calendar", OpenCalendar},
                   {"Campaigns", [] { MakeCampaigns()->Open(); }},
                   {"Offers", [] {
                      auto campaigns = MakeCampaigns();
                      campaigns->Load([campaigns] { OpenOffers(campaigns); });
                    }}}});
  rows.push_back({"",
                  {},
                  {},
                  "",
                  {{"Live events", OpenLiveEvents},
                   {"Events of the Arena", [] { MakeBoard()->Open(); }},
                   {"See it in the game", SeeInTheGame}}});
  return rows;
}
}  // namespace
