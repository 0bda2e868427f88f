/*
 * Builds the page on which staff edit one campaign. The controls work on a private copy,
 * campaign_, and the scene's list stays as it is until Save hands that copy over. Rows puts the
 * page together from the copy's present state: it gathers the errors first and offers Create or
 * Update only if there are none and something differs from the campaign as opened. Dates, segment
 * and groups add rows of their own, and many of their write functions throw a Cheats::Fault so
 * that bad input is refused before the copy changes.
 */
#include "devtools/staff/CampaignsManagementEditCampaign.h"

#include "data/player/CurrentGame.h"
#include "devtools/staff/CampaignContentWindow.h"
#include "engine/base/log.h"
#include "engine/base/plain_text.h"
#include "engine/files/assets.h"

namespace {
// Leaves room for rounded shares: 0.333 three times makes 0.999 and passes, 0.3 three times makes
// 0.9 and does not.
constexpr float ENOUGH = 0.01f;  // that the chances of all groups may miss 1 by
// The place in this list is the number kept in m_weekStartDay and m_weekEndDay, Sunday being 0, so
// another order would change what stored campaigns mean.
const std::vector<std::string> WEEKDAYS{"Sunday", "Monday", "Tuesday", "Wednesday", "Thursday", "Friday", "Saturday"};

// Least and most of the same figure; the controls are called like the fields that they change.
struct SegmentBounds {
  const char *least, *most, *label;
};
constexpr SegmentBounds BOUNDS[] = {
    {"m_averageMoneyMinInput", "m_averageMoneyMaxInput", "Average money of a payment"},
    {"m_paymentsMinInput", "m_paymentsMaxInput", "Payments"},
    {"m_totalMoneyMinInput", "m_totalMoneyMaxInput", "Money in all"},
    {"m_playDaysMinInput", "m_playDaysMaxInput", "Days that he has played"},
    {"m_offlineDaysMin", "m_offlineDaysMax", "Days that he was away"},
    {"m_hqLevelMinInput", "m_hqLevelMaxInput", "Headquarters level"},
    {"m_cityLevelMinInput", "m_cityLevelMaxInput", "City level"},
    {"m_campaignProgressMinInput", "m_campaignProgressMaxInput", "Missions won"},
    {"m_daysSinceLastPaymentMinInput", "m_daysSinceLastPaymentMaxInput", "Days since his last payment"},
};
// The flag is a pointer to a member, so one handler in SegmentRows serves all the switches and can
// still tell m_isVip from the others by comparing the pointer.
struct SegmentToggle {
  const char *name, *label;
  bool Segment::*flag;
};
constexpr SegmentToggle TOGGLES[] = {{"m_newUserToggle", "New players", &Segment::m_newUser},
                                     {"m_nonPayer", "Who never paid", &Segment::m_nonPayer},
                                     {"m_useVipForSegmentationToggle", "VIP counts", &Segment::m_useVipForSegmentation},
                                     {"m_userIsVipToggle", "Who is VIP", &Segment::m_isVip}};

// m_paymentsMinInput becomes m_paymentsMin; m_offlineDaysMin lacks that ending and comes back
// unchanged.
std::string FieldOf(std::string control) {
  constexpr std::string_view INPUT = "Input";
  if (control.ends_with(INPUT)) control.resize(control.size() - INPUT.size());
  return control;
}
// Goes by way of text so that whole numbers and fractions can be compared as the same type. A
// place that finds nothing counts as 0.
double NumberAt(const Place& place) {
  void* value = place.find();
  return value ? std::atof(ValueToText(*place.type, value).c_str()) : 0;
}

// A least above the most is refused at once; so the most is written first.
Panel::Row BoundRow(const Place& segment, const SegmentBounds& bounds, bool isLeast) {
  const char* name = isLeast ? bounds.least : bounds.most;
  // The opposite end of the same range. The write function looks its value up when text is
  // entered, so it compares with what stands there then, not with what stood there when the row
  // was made.
  Place place = segment.Field(FieldOf(name)), other = segment.Field(FieldOf(isLeast ? bounds.most : bounds.least));
  Panel::Row row = RecordForm::ValueRow(std::string(bounds.label) + (isLeast ? ", at least" : ", at most"), place);
  row.name = name;
  row.write = [=](const std::string& text) {
    char* end = nullptr;
    double value = std::strtod(text.c_str(), &end), bound = NumberAt(other);
    // strtod stops at the first character that it can't use, so a leftover as in "12x" shows in
    // *end. Empty text leaves nothing over and needs its own test, and "inf" and "nan" are read
    // without complaint, which is why isfinite is asked too.
    if (text.empty() || *end || !std::isfinite(value)) throw Cheats::Fault{"\"" + text + "\" is no number"};
    // Equal ends are allowed: with 2 to 10 in place, a least of 10 passes and 12 is refused, a
    // most of 2 passes and 1 is refused.
    if (isLeast && value > bound) throw Cheats::Fault{"write first how much it is at most"};
    if (!isLeast && value < bound) throw Cheats::Fault{"that is less than the least"};
    // A whole-number field loses the fraction here, so 3.7 is stored as 3. The comparison with the
    // other end has already been made with the fraction.
    std::string written = place.type->kind == Kind::Integer ? WriteNumber(int64_t(value)) : WriteNumber(float(value));
    void* field = place.find();
    if (field && !ValueFromText(*place.type, field, written)) throw Cheats::Fault{"\"" + text + "\" is too much"};
  };
  return row;
}

// As they stand there, also empty ones.
std::vector<std::string> SplitList(std::string_view text) {
  // Clearing the field has to leave no entries at all, not a single empty one.
  if (text.empty()) return {};
  auto parts = SplitAt(text, ";");
  return {parts.begin(), parts.end()};
}

bool IsCountry(const std::string& code) {
  // Read at the first call and kept until the program ends. If the file is missing the list stays
  // empty, and then no code is accepted.
  static const auto known = [] {
    std::vector<std::string> codes;
    FromJson(Assets::ReadText("Staff/Countries.json").value_or("[]"), codes);
    return codes;
  }();
  return std::find(known.begin(), known.end(), code) != known.end();
}

// Both patterns take whole days as {0}, the hours left over as {1} and the local date as {2}. A
// date 50 and a half hours ahead gives 2 days and 2 hours, as the fraction is cut off. A date that
// is exactly now takes the second pattern.
std::string DescribeDate(DateTime date, const char* before, const char* after) {
  TimeSpan left = date - CurrentGame::ServerTime();
  int64_t hours = std::abs(int64_t(left.TotalHours()));
  return Log::Fill(left.ticks > 0 ? before : after, {std::to_string(hours / 24), std::to_string(hours % 24),
                                                     date.ToLocal().Format("dddd, dd MMMM yyyy HH:mm:ss")});
}

// The dates are compared only if both can be read, so an unreadable one yields just its own error.
// An end equal to the start is refused as well. AddDates runs the same check on a trial copy
// before it accepts a date.
void CheckDates(const Campaign& campaign, std::vector<std::string>& errors) {
  if (!campaign.IsStartDateValid()) errors.push_back("Start Date isn't a valid date.");
  if (!campaign.IsEndDateValid()) errors.push_back("End Date isn't a valid date.");
  if (campaign.IsStartDateValid() && campaign.IsEndDateValid() &&
      campaign.GetEndDateTimeUtc() <= campaign.GetStartDateTimeUtc())
    errors.push_back("It ends before it begins.");
}

// A campaign that doesn't run weekly may leave both hours empty.
void CheckWeek(const Campaign& campaign, std::vector<std::string>& errors) {
  if (!campaign.m_weeklyCampaign) return;
  if (campaign.m_weekStartHour.empty()) errors.push_back("You have to specify a Week Start Hour");
  if (campaign.m_weekEndHour.empty()) errors.push_back("You have to specify a Week end Hour");
}

// Adds up the chances of all groups, the default one included, and asks the content window about
// each. Without groups the sum is 0, so the list then gets two errors: no content and a wrong sum.
void CheckGroups(const CampaignsManagementScene& scene, const Campaign& campaign, std::vector<std::string>& errors) {
  const auto& groups = campaign.m_groups;
  if (groups.empty()) errors.push_back("You need to define at least one content to create a new campaign.");
  float chances = 0;
  for (size_t i = 0; i < groups.size(); ++i) {
    chances += groups[i].m_chance;
    if (std::string fault = CampaignContentWindow::FindFault(scene, campaign, groups[i]); !fault.empty())
      errors.push_back(
          Log::Fill("Group Index: {0} Name: {1} error: {2}", {std::to_string(i), groups[i].m_name, fault}));
  }
  if (!(std::abs(chances - 1) <= ENOUGH))  // also when one is no number
    errors.push_back("Content probabilities should sum 1f in total.");
}

// Without groups only their number is complained about. MakeDefault marks one group at most, so
// what is looked for here is the lack of a mark.
void CheckYesNo(const Campaign& campaign, std::vector<std::string>& errors) {
  const auto& groups = campaign.m_groups;
  if (!campaign.IsYesNoCampaign()) return;
  if (groups.size() != 2) errors.push_back("This Yes/No campaign can only have two groups");
  if (!groups.empty() &&
      std::none_of(groups.begin(), groups.end(), [](const CampaignGroup& group) { return group.m_isDefaultGroup; }))
    errors.push_back("One group has to be a 'Default' group");
}
}  // namespace

// Collects all errors instead of stopping at the first, because the page lists them together. They
// appear there in the order in which they are added here.
std::vector<std::string> CampaignsManagementEditCampaign::CheckErrors(const CampaignsManagementScene& scene,
                                                                      const Campaign& campaign) {
  std::vector<std::string> errors;
  CheckDates(campaign, errors);
  if (campaign.m_descriptiveName.empty()) errors.push_back("The campaign should have a descriptive name.");
  // A campaign that the server already has is in this list too; comparing the ids keeps it from
  // conflicting with itself.
  for (const Campaign& other : scene.All())
    if (other.m_id != campaign.m_id && other.m_type == campaign.m_type && other.m_priority == campaign.m_priority &&
        other.GetStartDateTimeUtc() >= campaign.GetStartDateTimeUtc() &&
        other.GetEndDateTimeUtc() <= campaign.GetEndDateTimeUtc())
      errors.push_back(
          Log::Fill("Dates conflict with another campaign {0} of the same type: {1} and same priority: {2}.",
                    {other.m_descriptiveName, EnumName(other.m_type), std::to_string(other.m_priority)}));
  if (campaign.m_type == CampaignTypes::None) errors.push_back("Campaign type can't be None");
  CheckGroups(scene, campaign, errors);
  CheckWeek(campaign, errors);
  CheckYesNo(campaign, errors);
  return errors;
}

// The page's function owns the editor. Handlers copy *this freely: the copies share campaign_, so
// what one of them changes the others see.
void CampaignsManagementEditCampaign::Open(const Scene& scene, const Campaign& campaign, bool isNew) {
  Panel::Open(
      {"Campaign", [editor = CampaignsManagementEditCampaign(scene, campaign, isNew)] { return editor.Rows(); }});
}

// Relies on being reached from the button that Rows offers only when CheckErrors found nothing;
// that is what entitles it to mark the content of each group as valid. Another caller would have
// to check first.
void CampaignsManagementEditCampaign::Save() const {
  for (CampaignGroup& group : campaign_->m_groups) group.m_contentIsValid = true;
  isNew_ ? scene_->CreateCampaignInServer(*campaign_) : scene_->UpdateCampaignInServer(*campaign_);
  Panel::Back();
}

// What the groups held would mean nothing to another type.
void CampaignsManagementEditCampaign::ChangeType(CampaignTypes type) const {
  Campaign& campaign = TheCampaign();
  // Choosing the type that it already has must not throw the groups away.
  if (campaign.m_type == type) return;
  campaign.m_type = type;
  campaign.m_groups.clear();
}

std::vector<Panel::Row> CampaignsManagementEditCampaign::Rows() const {
  const Campaign& campaign = TheCampaign();
  auto errors = CheckErrors(*scene_, campaign);
  std::vector<Panel::Row> rows{{.label = Log::Fill("Version: {0}    ", {std::to_string(campaign.m_version)}) +
                                         Log::Fill("Errors: {0}", {std::to_string(errors.size())}),
                                .value = [id = campaign.m_id] { return id; },
                                .name = "m_idLabel"}};
  // The comparison is by content, so taking an edit back by hand makes the button disappear again.
  if (errors.empty() && !SameFields(before_, campaign))
    rows[0].buttons = {{isNew_ ? "Create" : "Update", [self = *this] { self.Save(); },
                        isNew_ ? "m_createCampaignButton" : "m_updateCampaignButton"}};
  for (const std::string& error : errors) rows.push_back({"<color=loss>" + error + "</color>"});
  Place place = PlaceOf();
  // The row reads and writes the record's field directly. Only the name of the control is
  // replaced, as it may differ from the field: m_descriptiveName is shown under m_nameChanged.
  auto field = [&](const char* name, const char* label, const char* control) {
    rows.push_back(RecordForm::FieldRow(place, name, label));
    rows.back().name = control;
  };
  field("m_descriptiveName", "Name", "m_nameChanged");
  std::vector<std::string> types;
  for (auto& [name, number] : TypeOf<CampaignTypes>().names) types.push_back(name);
  rows.push_back(Panel::Choice(
      "Type", "m_campaignTypeDropdown", [name = EnumName(campaign.m_type)] { return name; }, [types] { return types; },
      [self = *this](const std::string& chosen) {
        // The dropdown deals in names, so the chosen one is looked up in the table that the list
        // was made from to get its number. A name that isn't found changes nothing.
        for (auto& [name, number] : TypeOf<CampaignTypes>().names)
          if (name == chosen) self.ChangeType(CampaignTypes(number));
      }));
  rows.push_back(Panel::Number(
      "Priority", "m_priorityInput", [self = *this] { return self.TheCampaign().m_priority; },
      [self = *this](int priority) {
        if (priority < 0) throw Cheats::Fault{"it is 0 or more"};
        self.TheCampaign().m_priority = priority;
      }));
  field("m_isPersistent", "Who has drawn keeps it", "m_isPersistent");
  AddDates(rows);
  // A segment that equals a freshly made one counts as no restriction.
  bool isForAll = SameFields(campaign.m_segment, Segment());
  rows.push_back({"For whom",
                  [isForAll] { return std::string(isForAll ? "everybody" : "some of the players"); },
                  {{"Open", [self = *this] {
                      // That page works on the same copy, so what is set there also reaches the
                      // server only when the campaign itself is sent.
                      Panel::Open({"For whom", [self] { return self.SegmentRows(); }});
                    }}}});
  AddGroups(rows);
  rows.push_back(RecordForm::JsonRow(place));
  return rows;
}

void CampaignsManagementEditCampaign::AddDates(std::vector<Panel::Row>& rows) const {
  const Campaign& campaign = TheCampaign();
  auto date = [&](const char* label, const char* control, std::string Campaign::*field) {
    Panel::Row row = Panel::Shows(
        label, [self = *this, field] { return self.TheCampaign().*field; }, control);
    row.write = [self = *this, field](const std::string& text) {
      // The text is tried on a second copy, so a refused date leaves the campaign untouched. Both
      // dates are checked together, which makes the order of writing matter: to move 1 to 5 March
      // to 10 to 15 March, the end has to be written first, because a start on the 10th is refused
      // while the end is still the 5th.
      Campaign &campaign = self.TheCampaign(), changed = campaign;
      changed.*field = text;
      if (std::vector<std::string> errors; CheckDates(changed, errors), !errors.empty()) throw Cheats::Fault{errors[0]};
      bool isStart = field == &Campaign::m_startDate;
      // What is stored is written anew from the date that was read, not the text as typed, so the
      // field keeps the one form that WriteDate gives.
      campaign.*field = Campaign::WriteDate(isStart ? changed.GetStartDateTimeUtc() : changed.GetEndDateTimeUtc());
    };
    row.hint = "month/day/year hour:minute";
    rows.push_back(row);
  };
  date("Start, UTC", "m_startDateInput", &Campaign::m_startDate);
  // The explanation is added to the row pushed last, so it has to follow the call of date
  // directly.
  rows.back().label +=
      campaign.IsStartDateValid()
          ? "\n" + DescribeDate(campaign.GetStartDateTimeUtc(), "Will start in {0} days and {1} hours. Local date {2}",
                                "Has started {0} days and {1} hours ago. Local date {2}")
          : "\nYou have to setup an start date and time";
  date("End, UTC", "m_endDateInput", &Campaign::m_endDate);
  rows.back().label +=
      campaign.IsEndDateValid()
          ? "\n" + DescribeDate(campaign.GetEndDateTimeUtc(), "Will end in {0} and {1} hours. Local date {2}",
                                "Has ended {0} days and {1} hours ago. Local date {2})")
          : "\nYou have to setup an end date and time";
  rows.push_back(RecordForm::FieldRow(PlaceOf(), "m_weeklyCampaign", "Every week"));
  // Here the name goes to the first button of the row, not to the row itself, so this depends on
  // FieldRow making one for such a field.
  rows.back().buttons[0].name = "m_weeklyCampaignToggle";
  auto day = [&](const char* label, const char* control, int Campaign::*field) {
    rows.push_back(Panel::Choice(
        label, control, [self = *this, field] { return WEEKDAYS[size_t(std::clamp(self.TheCampaign().*field, 0, 6))]; },
        [] { return WEEKDAYS; },
        [self = *this, field](const std::string& name) {
          self.TheCampaign().*field = int(std::find(WEEKDAYS.begin(), WEEKDAYS.end(), name) - WEEKDAYS.begin());
        }));
  };
  auto hour = [&](const char* label, const char* control, std::string Campaign::*field) {
    rows.push_back(Panel::Shows(
        label, [self = *this, field] { return self.TheCampaign().*field; }, control));
    rows.back().write = [self = *this, field](const std::string& text) {
      // The text is tried as both hours on a copy that is switched to weekly. So an hour can be
      // written while the other is still empty or the weekly switch is off. Only whether a range
      // comes out counts; the range itself is dropped.
      Campaign read = self.TheCampaign();
      read.m_weeklyCampaign = true;
      read.m_weekStartHour = read.m_weekEndHour = text;
      DateTime start, end;
      if (!read.GetWeeklyStartAndEndDate(CurrentGame::ServerTime(), start, end))
        throw Cheats::Fault{"\"" + text + "\" is no hour"};
      self.TheCampaign().*field = text;
    };
    rows.back().hint = "08:00";
  };
  DateTime start, end;
  // One answer decides for both labels below: if no range can be worked out, start and end are
  // both called invalid.
  bool isWeek = campaign.GetWeeklyStartAndEndDate(CurrentGame::ServerTime(), start, end);
  auto words = [&](DateTime date, const char* invalid) {
    return isWeek ? date.ToLocal().Format("dddd, dd MMMM yyyy HH:mm:ss") : invalid;
  };
  day("First day of the week", "m_weekStartDay", &Campaign::m_weekStartDay);
  hour("From this hour, UTC", "m_weekStartHourInput", &Campaign::m_weekStartHour);
  rows.back().label += "\n" + words(start, "Invalid Weekly Start Date");
  day("Last day of the week", "m_weekEndDay", &Campaign::m_weekEndDay);
  hour("Until this hour, UTC", "m_weekEndHourInput", &Campaign::m_weekEndHour);
  rows.back().label += "\n" + words(end, "Invalid Weekly End Date");
}

std::vector<Panel::Row> CampaignsManagementEditCampaign::SegmentRows() const {
  Place segment = PlaceOf().Field("m_segment");
  std::vector<Panel::Row> rows;
  // The handlers may keep a reference to the toggle because it is an element of the constant
  // table, which outlives the page.
  for (const SegmentToggle& toggle : TOGGLES)
    rows.push_back(Panel::Switch(
        toggle.label, toggle.name, [self = *this, &toggle] { return self.TheCampaign().m_segment.*toggle.flag; },
        [self = *this, &toggle](bool is) {
          Segment& segment = self.TheCampaign().m_segment;
          if (toggle.flag == &Segment::m_isVip && !segment.m_useVipForSegmentation)
            throw Cheats::Fault{"VIP does not count yet"};
          segment.*toggle.flag = is;
          // Keeps m_isVip from staying set once VIP no longer counts: switching
          // m_useVipForSegmentation off clears it in the same step. It has to come after the flag
          // is written, or it would still see the old value.
          segment.m_isVip &= segment.m_useVipForSegmentation;
        }));
  for (const SegmentBounds& bounds : BOUNDS)
    for (bool isLeast : {false, true}) rows.push_back(BoundRow(segment, bounds, isLeast));
  // The text is fetched through a getter of the segment each time that the row is read. What is
  // typed goes through SplitList, which parts it at semicolons.
  auto list = [&](const char* label, const char* name, const char* hint, auto text, auto write) {
    Panel::Row row = Panel::Shows(
        label, [self = *this, text] { return (self.TheCampaign().m_segment.*text)(); }, name);
    row.write = write;
    row.hint = hint;
    rows.push_back(row);
  };
  list("These players", "m_playerIdsInput", "id;id", &Segment::GetPlayerIdsStringSeparatedByCommas,
       [self = *this](const std::string& text) { self.TheCampaign().m_segment.m_ids = SplitList(text); });
  list("These countries", "m_countryCodesInput", "ES;FR", &Segment::GetCountriesStringSeparatedByCommas,
       [self = *this](const std::string& text) {
         // All codes are tested before the list is replaced, so a single wrong one leaves the
         // former list whole.
         auto codes = SplitList(text);
         for (const std::string& code : codes)
           if (!IsCountry(code)) throw Cheats::Fault{"no country has the code \"" + code + "\""};
         self.TheCampaign().m_segment.m_countryCodes = codes;
       });
  return rows;
}

void CampaignsManagementEditCampaign::RemoveGroup(size_t index) const {
  auto& groups = TheCampaign().m_groups;
  // The index dates from when the row was made, and a question to the user lies in between; if the
  // list has become shorter, nothing happens. The chances of the other groups stay as they are and
  // may have to be set anew to add up to 1.
  if (index < groups.size()) groups.erase(groups.begin() + int64_t(index));
}

// At most one is; it holds nothing.
void CampaignsManagementEditCampaign::MakeDefault(size_t index, bool isDefault) const {
  auto& groups = TheCampaign().m_groups;
  // One pass sets and clears: index 1 of two groups gives false, true, and switching off clears
  // both.
  for (size_t i = 0; i < groups.size(); ++i) groups[i].m_isDefaultGroup = isDefault && i == index;
  // The content is gone for good in this copy; taking the mark away again doesn't bring it back.
  if (isDefault && index < groups.size()) groups[index].m_contentJson.clear();
}

void CampaignsManagementEditCampaign::AddGroups(std::vector<Panel::Row>& rows) const {
  const Campaign& campaign = TheCampaign();
  Place groups = PlaceOf().Field("m_groups");
  // Handlers that change a group keep its index, not a reference, since adding or removing groups
  // can move them in memory.
  for (size_t i = 0; i < campaign.m_groups.size(); ++i) {
    const CampaignGroup& group = campaign.m_groups[i];
    bool isValid = CampaignContentWindow::FindFault(*scene_, campaign, group).empty();
    std::string name = "Group " + std::to_string(i);
    Panel::Row row = RecordForm::FieldRow(groups.Item(i), "m_name", name + (isValid ? ": valid" : ""));
    row.name = "m_contentNameInput";
    // A default group holds no content, so there is nothing to edit.
    if (!group.m_isDefaultGroup)
      row.buttons.push_back({"Edit content",
                             [self = *this, i] { CampaignContentWindow::Open(self.scene_, self.campaign_, i); },
                             "m_editContent"});
    row.buttons.push_back({"See content",
                           [text = group.m_contentJson] { Panel::Open(RecordForm::JsonPage("Content", text)); },
                           "m_seeContent"});
    row.buttons.push_back(
        {"Remove",
         [self = *this, i] { Panel::Confirm("Do you want to delete this content?", [=] { self.RemoveGroup(i); }); },
         "m_removeButton"});
    rows.push_back(row);
    Panel::Row chance = RecordForm::FieldRow(groups.Item(i), "m_chance", name + ": chance, 0 to 1");
    chance.name = "m_chance";
    // Corrects instead of refusing: 1.5 becomes 1, -2 becomes 0, and text without a number counts
    // as 0. Whether the chances fit together is left to CheckGroups, as the sum can't be right
    // while they are changed one by one.
    chance.write = [self = *this, i](const std::string& text) {
      auto& groups = self.TheCampaign().m_groups;
      if (i < groups.size()) groups[i].m_chance = std::clamp(float(std::atof(text.c_str())), 0.f, 1.f);
    };
    rows.push_back(chance);
    if (campaign.IsYesNoCampaign())
      rows.push_back(Panel::Switch(
          name + ": as if there was no campaign", "m_defaultGroupToggle", [is = group.m_isDefaultGroup] { return is; },
          [self = *this, i](bool is) { self.MakeDefault(i, is); }));
  }
  rows.push_back(
      {"", {}, {{"New group", [self = *this] { self.TheCampaign().m_groups.emplace_back(); }, "m_newGroupButton"}}});
}
