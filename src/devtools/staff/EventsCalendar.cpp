// A month of what the server has running: campaigns with events and offers, and the events of the Arena.
#include "devtools/staff/EventsCalendar.h"

#include "data/player/CurrentGame.h"
#include "devtools/staff/CampaignsManagementEditCampaign.h"
#include "rules/league/MultiplayerEventsController.h"

namespace {
constexpr int NUMBER_OF_PREVIEW_AND_POST_DAYS = 5;
constexpr int YEARS_BACK = 1, YEARS_AHEAD = 4;

struct Happening {
  std::string name, kind;  // two of one kind at a time are in each other's way
  const char* colour;      // of its lane
  std::function<void()> edit;
  bool takesTurns = false;  // with others of its kind, within a day too
};

// Times of day don't count.
bool IsOn(DateTime day, DateTime start, DateTime end) { return start.Date() <= day && day <= end.Date(); }

std::string Names(const std::vector<Happening>& all) {
  std::string names;
  std::map<std::string, int> kinds;
  for (const Happening& entry : all) {
    bool isInTheWay = !entry.takesTurns && kinds[entry.kind]++;
    names += (names.empty() ? "" : " - ") + std::string(isInTheWay ? "<color=loss>[ERROR]</color> " : "") +
             "<color=" + entry.colour + ">" + entry.name + "</color>";
  }
  return names;
}

class Calendar : public std::enable_shared_from_this<Calendar> {
 public:
  Calendar(std::shared_ptr<CampaignsManagementScene> campaigns, std::shared_ptr<ArenaEvents> board)
      : campaigns_(std::move(campaigns)), board_(std::move(board)), month_(CurrentGame::ServerTime().Date()) {
    month_ = month_.AddDays(1 - month_.Day());
  }

  std::vector<Panel::Row> Rows() {
    auto calendar = shared_from_this();
    std::vector<Panel::Row> rows{campaigns_->SendRow(), board_->SendRow()};
    rows.push_back({month_.Format("MMMM yyyy"),
                    {},
                    {{"Before", [=] { calendar->Turn(-1); }},
                     {"Next", [=] { calendar->Turn(1); }},
                     {"Month", [=] { calendar->ChooseMonth(); }, "MonthDropDown"},
                     {"Year", [=] { calendar->ChooseYear(); }, "YearDropDown"}}});
    DateTime last = NextMonth().AddDays(NUMBER_OF_PREVIEW_AND_POST_DAYS);
    for (DateTime day = month_.AddDays(-NUMBER_OF_PREVIEW_AND_POST_DAYS - 1); day < last; day = day.AddDays(1))
      rows.push_back(RowOf(day));
    return rows;
  }

 private:
  DateTime NextMonth() const {
    DateTime next = month_.AddDays(31);
    return next.AddDays(1 - next.Day());
  }
  void Turn(int months) {
    DateTime before = month_.AddDays(-1);
    month_ = months > 0 ? NextMonth() : before.AddDays(1 - before.Day());
  }

  void ChooseMonth() {
    std::vector<std::string> names;
    for (int month = 1; month <= 12; ++month) names.push_back(DateTime(month_.Year(), month, 1).Format("MMMM"));
    Panel::Choose("Month", names, [calendar = shared_from_this(), names](const std::string& name) {
      int month = int(std::find(names.begin(), names.end(), name) - names.begin()) + 1;
      calendar->month_ = DateTime(calendar->month_.Year(), month, 1);
    });
  }
  void ChooseYear() {
    std::vector<std::string> years;
    int now = CurrentGame::ServerTime().Year();
    for (int year = now + YEARS_AHEAD; year >= now - YEARS_BACK; --year) years.push_back(std::to_string(year));
    Panel::Choose("Year", years, [calendar = shared_from_this()](const std::string& year) {
      calendar->month_ = DateTime(std::atoi(year.c_str()), calendar->month_.Month(), 1);
    });
  }

  // Today is green, the days of the months before and after are grey.
  Panel::Row RowOf(DateTime day) {
    Panel::Row row{day.Format("dd.MM. dddd")};
    row.mark = day == CurrentGame::ServerTime().Date() ? "green" : day.Month() == month_.Month() ? "sky" : "grey";
    std::vector<Happening> all = HappeningsOf(day);
    row.value = [names = Names(all)] { return names; };
    if (!all.empty())
      row.buttons = {{"Open", [calendar = shared_from_this(), day, label = row.label] {
                        Panel::Open({label, [=] {
                                       std::vector<Panel::Row> rows;
                                       for (Happening& entry : calendar->HappeningsOf(day))
                                         rows.push_back({entry.name,
                                                         [kind = entry.kind] { return kind; },
                                                         {{"Edit", std::move(entry.edit)}}});
                                       return rows;
                                     }});
                      }}};
    return row;
  }

  // A weekly one is on in the days of its window.
  static bool IsOn(const Campaign& campaign, DateTime day) {
    DateTime start, end;
    bool isWithin = ::IsOn(day, campaign.GetStartDateTimeUtc(), campaign.GetEndDateTimeUtc());
    if (!isWithin || !campaign.m_weeklyCampaign) return isWithin;
    return campaign.GetWeeklyStartAndEndDate(day, start, end) && ::IsOn(day, start, end);
  }

  std::vector<Happening> HappeningsOf(DateTime day) {
    std::vector<Happening> all;
    for (const Campaign& campaign : campaigns_->All()) {
      bool hasDates = campaign.m_type == CampaignTypes::LiveEvent || campaign.m_type == CampaignTypes::Offer;
      if (!hasDates || !campaign.m_isRunning || !IsOn(campaign, day)) continue;
      all.push_back({campaign.m_descriptiveName, EnumName(campaign.m_type) + " " + std::to_string(campaign.m_priority),
                     campaign.m_type == CampaignTypes::Offer ? "gain" : "bonus",
                     [editor = campaigns_, id = campaign.m_id] { CampaignsManagementEditCampaign::Open(editor, id); },
                     campaign.m_weeklyCampaign});
    }
    for (size_t i = 0; i < board_->now->size(); ++i) {
      const MultiplayerEventBoardEntry& entry = (*board_->now)[i];
      DateTime start = DateTime::FromIso(entry.startDate).value_or(DateTime()),
               end = DateTime::FromIso(entry.endDate).value_or(DateTime());
      if (::IsOn(day, start, end))
        all.push_back(
            {entry.eventType, "Arena " + entry.eventType, "muted", [board = board_, i, name = entry.eventType] {
               Panel::Open(RecordForm::Page(name, Place::Of(board->now).Item(i)));
             }});
    }
    return all;
  }

  std::shared_ptr<CampaignsManagementScene> campaigns_;
  std::shared_ptr<ArenaEvents> board_;
  DateTime month_;  // its first day
};
}  // namespace

void OpenEventsCalendar(std::shared_ptr<ArenaEvents> board) {
  CampaignsManagementScene::Load([board](std::shared_ptr<CampaignsManagementScene> campaigns) {
    board->Load([=] {
      auto calendar = std::make_shared<Calendar>(campaigns, board);
      StaffDesk::Open({.title = "Events' calendar",
                       .rows = [calendar] { return calendar->Rows(); },
                       .unsent =
                           [=] {
                             std::string first = campaigns->Unsent(), second = board->Unsent();
                             return first + (first.empty() || second.empty() ? "" : ", ") + second;
                           }});
    });
  });
}
