// A month of what the server has running: a row for each day, with a lane for events and one for offers.
#include "devtools/staff/EventsCalendar.h"

#include "data/player/CurrentGame.h"
#include "devtools/staff/CampaignsManagementScene.h"
#include "devtools/staff/PlayedElsewhere.h"
#include "engine/input/input.h"
#include "engine/input/pointer.h"
#include "rules/events/LiveEventContentDownloader.h"
#include "rules/events/single_player/SerializableSinglePlayerEvent.h"

namespace {
// How far the rows reach past the shown month at its end. FirstDay goes one day further back, so
// May runs from 25 April to 5 June.
constexpr int NUMBER_OF_PREVIEW_AND_POST_DAYS = 5;
constexpr int YEARS_BACK = 1, YEARS_AHEAD = 4;
constexpr const char* TITLE = "Events' calendar";

// Two of one tier at a time are in each other's way.
enum class TierCategory { None, Tier1, Tier2, Tier3 };
// Looked up by int(TierCategory), so the order has to follow the enum. TextOf also takes the size
// of its counters from this array.
const char* const TIERS[] = {"None", "Tier1", "Tier2", "Tier3"};
struct OnlineOfferDefinition {
  std::string id;
  DateTime StartDateTime, EndDateTime;
  TierCategory tier = TierCategory::None;
};
using DatedEvents = std::vector<SerializableSinglePlayerEvent>;
using OnlineOffers = std::vector<OnlineOfferDefinition>;

// Times of day don't count.
template <class Entry>
std::vector<Entry> On(DateTime day, std::vector<Entry> all) {
  // Both ends count: an entry from the 3rd at 22:00 to the 5th at 01:00 stands on the 3rd, the 4th
  // and the 5th. The day has to be a plain date without a time, as the dates of the entries are
  // compared with it. The list came by value, so the caller's own stays whole.
  std::erase_if(all, [=](const Entry& e) { return e.StartDateTime.Date() > day || e.EndDateTime.Date() < day; });
  return all;
}

// One "SPE" for each event and nothing between them: two events at once read "SPESPE".
std::string TextOf(const DatedEvents& events) {
  std::string text;
  for (size_t i = 0; i < events.size(); ++i) text += "SPE";
  return text;
}
std::string TextOf(const OnlineOffers& offers) {
  std::string text = "EventOffer";
  // Counts the offers of each tier met so far. The first of a tier is plain and each further one
  // is an error: tiers 1, 1 and 2 give "EventOffer - TIER1 - [ERROR]TIER1 - TIER2". Offers without
  // a tier add nothing to the text.
  int met[std::size(TIERS)] = {};
  for (const OnlineOfferDefinition& offer : offers)
    if (int tier = int(offer.tier)) text += (met[tier]++ ? " - [ERROR]TIER" : " - TIER") + std::to_string(tier);
  return text;
}

// The poster is shown without its folder, if it has that one. Whether the event runs today is
// asked of On with a list of one, and only then is there a "Complete" button, which answers with a
// fault and changes nothing.
Panel::Row InfoOf(const SerializableSinglePlayerEvent& event) {
  std::string poster = event.imgUrl;
  constexpr std::string_view FOLDER = "Carvalon/EventPosters/";
  if (size_t at = poster.find(FOLDER); at != std::string::npos) poster.erase(at, FOLDER.size());
  Panel::Row row{"SinglePlayerEvent " + event.id + "\n" + poster};
  if (!On(CurrentGame::ServerTime().Date(), DatedEvents{event}).empty())
    row.buttons = {
        {"Complete", [] { throw Cheats::Fault{"only who fights in it completes it"}; }, "CompleteEventButton"}};
  return row;
}
Panel::Row InfoOf(const OnlineOfferDefinition& offer) {
  return {"Offer " + std::string(TIERS[int(offer.tier)]) + " " + offer.id};
}

// Works for both lanes: the overloads of TextOf and InfoOf are picked by the type of the entries.
// A day with nothing in a lane gets no button for it.
template <class Entry>
void AddCell(Panel::Row& row, const std::vector<Entry>& running, const char* name) {
  if (running.empty()) return;
  // The window keeps its own copy of the entries, because GenerateMonth empties the calendar's
  // lists when another month is shown while this window may still be open.
  auto open = [running, title = row.label] {
    Panel::Open({title, [running] {
                   std::vector<Panel::Row> rows;
                   for (const Entry& entry : running) rows.push_back(InfoOf(entry));
                   return rows;
                 }});
  };
  row.buttons.push_back({TextOf(running), open, name});
}

void LoginPreview() { PlayedElsewhere::PlayPreview(); }
void LoginLive() { PlayedElsewhere::IsElsewhere() ? PlayedElsewhere::ComeHome() : Cheats::Must("Restart"); }

// Has to be owned by a shared_ptr, since Rows and the two choosers call shared_from_this.
// GenerateMonth must do without it, because the constructor calls it before any owner exists.
class Calendar : public Mortal, public std::enable_shared_from_this<Calendar> {
 public:
  explicit Calendar(std::shared_ptr<CampaignsManagementScene> campaigns) : campaigns_(std::move(campaigns)) {
    DateTime today = CurrentGame::ServerTime().Date();
    // Back to the first of the month: on the 17th this adds 1 - 17 = -16 days. The arrow keys and
    // the choosers rely on the day being 1.
    GenerateMonth(today.AddDays(1 - today.Day()));
    Input::Get().onEvent.Add(this, [this](const InputEvent& e) {
      // AreOpen is asked first, so that the current window is looked up only when there is one.
      // The title tells whether the calendar itself is in front, and not a day's window above it.
      bool isSeen = Panel::AreOpen() && QevWindow::Of<DeveloperWindow>().Current()->title == TITLE;
      if (e.what != InputEvent::KeyUp || !isSeen || Pointers::Get().Focused()) return;  // or somebody writes
      if (e.key == Key::Right) GenerateMonth(cachedMonth_.AddMonths(1));
      if (e.key == Key::Left) GenerateMonth(cachedMonth_.AddMonths(-1));
    });
  }

  // The first row carries two months: its label is the month that is shown, its value the chosen
  // one. "Month" and "Year" change only the choice, and "Show" makes it the shown month.
  std::vector<Panel::Row> Rows() {
    auto calendar = shared_from_this();
    std::vector<Panel::Row> rows{{cachedMonth_.Format("MMMM yyyy"),
                                  [=] { return calendar->chosen_.Format("MMMM yyyy"); },
                                  {{"Month", [=] { calendar->ChooseMonth(); }, "MonthDropDown"},
                                   {"Year", [=] { calendar->ChooseYear(); }, "YearDropDown"},
                                   {"Show", [=] { calendar->GenerateMonth(calendar->chosen_); }, "ChangeDateButton"},
                                   {"Preview", LoginPreview, "LoginPreview"},
                                   {"Live", LoginLive, "LoginLive"}}}};
    for (DateTime day = FirstDay(); day < EndOfDays(); day = day.AddDays(1)) {
      rows.push_back({day.Format("d dddd M")});
      // Comparing the month's number without its year is enough, because the rows reach only a few
      // days into the neighbouring months. Days before the month are grey, days after it sky.
      rows.back().mark = day.Month() == cachedMonth_.Month() ? "green" : day < cachedMonth_ ? "grey" : "sky";
      AddCell(rows.back(), On(day, events_), "EventTemplate");
      AddCell(rows.back(), On(day, offers_), "OfferTemplate");
    }
    return rows;
  }

 private:
  // Six days before the first of the month; this day is included, while EndOfDays is the first day
  // that is left out.
  DateTime FirstDay() const { return cachedMonth_.AddDays(-NUMBER_OF_PREVIEW_AND_POST_DAYS - 1); }
  DateTime EndOfDays() const { return cachedMonth_.AddMonths(1).AddDays(NUMBER_OF_PREVIEW_AND_POST_DAYS); }

  // Sets both months, so a choice not yet shown is dropped when an arrow key turns the page. The
  // lists are then built anew from the running campaigns, and the refresh comes last, when they
  // are complete.
  void GenerateMonth(DateTime month) {
    cachedMonth_ = chosen_ = month;
    events_.clear();
    offers_.clear();
    for (const Campaign& campaign : campaigns_->All()) {
      if (!campaign.m_isRunning) continue;
      DateTime start = campaign.GetStartDateTimeUtc(), end = campaign.GetEndDateTimeUtc(), opens, closes;
      if (!campaign.m_weeklyCampaign) Add(campaign, start, end);
      // Walks through the weekly openings that touch the visible days, and ends when no further
      // one is given. Each step goes on one second after the last closing, so closes must not lie
      // before at, or the loop would stand still. An opening is cut to the campaign's own span: a
      // week that opens on Monday, in a campaign from Wednesday 10:00, starts on Wednesday 10:00.
      for (DateTime at = std::max(start, FirstDay()); at < std::min(end, EndOfDays()); at = closes.AddSeconds(1)) {
        if (!campaign.GetWeeklyStartAndEndDate(at, opens, closes)) break;
        Add(campaign, std::max(start, opens), std::min(end, closes));
      }
    }
    StaffDesk::Refresh();
  }
  // Offers get their tier from the priority: 0 is Tier1, 1 is Tier2, and 2 or more stay at Tier3;
  // -1 gives None.
  void Add(const Campaign& campaign, DateTime start, DateTime end) {
    constexpr int HIGHEST = int(TierCategory::Tier3);
    if (campaign.m_type == CampaignTypes::Offer)
      offers_.push_back(
          {campaign.m_descriptiveName, start, end, TierCategory(std::min(campaign.m_priority + 1, HIGHEST))});
    if (campaign.m_type != CampaignTypes::LiveEvent) return;
    // Each group can bring an event of its own, all with the campaign's dates. A group whose
    // content cannot be read as a live event is passed over, and an event that LiveEvents does not
    // know stays without a poster.
    for (const CampaignGroup& group : campaign.m_groups) {
      CampaignContentLiveEvent content;
      if (!FromJson(group.m_contentJson, content)) continue;
      SerializableSinglePlayerEvent& event = events_.emplace_back();
      event.id = content.m_liveEventId;
      event.StartDateTime = start, event.EndDateTime = end;
      for (const SerializableLiveEvent& known : campaigns_->LiveEvents())
        if (known.id == event.id) event.imgUrl = known.m_imageUrl;
    }
  }

  void ChooseMonth() {
    std::vector<std::string> names;
    for (int month = 1; month <= 12; ++month) names.push_back(DateTime(chosen_.Year(), month, 1).Format("MMMM"));
    Panel::Choose("Month", names, [calendar = shared_from_this(), names](const std::string& name) {
      // The place in the list gives the month: "January" is at 0, so 1 is added. The names were
      // made by the same Format call, so they match in whatever language it writes.
      int month = int(std::ranges::find(names, name) - names.begin()) + 1;
      calendar->chosen_ = DateTime(calendar->chosen_.Year(), month, 1);
    });
  }
  void ChooseYear() {
    std::vector<std::string> years;
    int now = CurrentGame::ServerTime().Year();
    // The latest year comes first: in 2030 the list runs from 2034 down to 2029.
    for (int year = now + YEARS_AHEAD; year >= now - YEARS_BACK; --year) years.push_back(std::to_string(year));
    Panel::Choose("Year", years, [calendar = shared_from_this()](const std::string& year) {
      calendar->chosen_ = DateTime(std::atoi(year.c_str()), calendar->chosen_.Month(), 1);
    });
  }

  std::shared_ptr<CampaignsManagementScene> campaigns_;
  DatedEvents events_;
  OnlineOffers offers_;
  DateTime cachedMonth_, chosen_;  // the first days of the month that is shown, and of the one to be shown next
};
}  // namespace

void OpenEventsCalendar() {
  CampaignsManagementScene::Load([](std::shared_ptr<CampaignsManagementScene> campaigns) {
    // Made once and held by the window's function, so that the shown month outlasts each redrawing
    // of the rows.
    auto calendar = std::make_shared<Calendar>(campaigns);
    StaffDesk::Open({TITLE, [calendar] { return calendar->Rows(); }});
  });
}
