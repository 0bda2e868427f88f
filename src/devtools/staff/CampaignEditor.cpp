/*
 * Edits the whole collection of campaigns on panels: a list, a page for each campaign, and a page
 * for what a group holds. Load fetches the campaigns, then the ids of the live events, and only
 * then hands the editor over, since the checks need both. The pages change campaigns_->now in
 * place, and their buttons keep an id and look the campaign up again when pressed. CheckErrors
 * lists what is wrong with a campaign on its page. Check, which the constructor hands to
 * Campaigns, holds new and changed campaigns to the same rules and raises their versions.
 */
#include "devtools/staff/CampaignEditor.h"

#include <set>

#include "data/player/CurrentGame.h"
#include "devtools/staff/CampaignContents.h"
#include "devtools/staff/OfferEditor.h"
#include "engine/base/log.h"
#include "engine/files/assets.h"
#include "rules/events/LiveEventContentDownloader.h"
#include "rules/shop/CampaignsManager.h"

namespace {
// The field's name as RecordForm::FieldRow takes it, then its label. CampaignRows shows them in
// this order.
constexpr const char* FIELDS_OF_CAMPAIGN[][2] = {
    {"m_descriptiveName", "Name"},
    {"m_priority", "Priority"},
    {"m_isPersistent", "Who has drawn keeps it"},
    {"m_startDate", "Start"},
    {"m_endDate", "End"},
    {"m_weeklyCampaign", "Every week"},
    {"m_weekStartDay", "Week: first day (0 is Sunday)"},
    {"m_weekStartHour", "Week: from this hour"},
    {"m_weekEndDay", "Week: last day"},
    {"m_weekEndHour", "Week: until this hour"},
};
// What a new campaign starts with and what a change of type goes back to. It has the whole chance,
// so the sum in CheckGroups is right from the start.
const CampaignGroup EVERYBODY{"All", 1, false, "", true};
constexpr float ENOUGH = 0.01f;  // that the chances of all groups may miss 1 by

// Pairs of bounds are named alike.
void CheckBounds(const Segment& segment, std::vector<std::string>& errors) {
  // Goes by way of the field's text, so that whole numbers and fractions can be compared alike.
  // Text that is no number counts as 0.
  auto number = [&](const Field& field) { return std::atof(ValueToText(field.type(), field.In(&segment)).c_str()); };
  // Goes through the described fields, so a new pair is checked without a change here as long as
  // its names end in "Min" and "Max": "m_playDaysMin" loses three letters and finds
  // "m_playDaysMax".
  for (const Field& least : TypeOf<Segment>().fields) {
    if (!least.name.ends_with("Min")) continue;
    const Field* most = TypeOf<Segment>().FindField(least.name.substr(0, least.name.size() - 3) + "Max");
    // An upper bound of 0 means that there is none: 5 to 0 passes, 5 to 3 doesn't.
    if (most && number(*most) > 0 && number(least) > number(*most))
      errors.push_back(least.name + " is above " + most->name);
    // Negative upper bounds have to be caught here, as the comparison above passes over whatever
    // isn't more than 0.
    if (number(least) < 0 || (most && number(*most) < 0)) errors.push_back(least.name + " is less than nothing");
  }
  // A code counts as a country if there is a flag for it among the assets.
  for (const std::string& code : segment.m_countryCodes)
    if (!Assets::Exists("icons/flags/" + code)) errors.push_back("No country has the code \"" + code + "\"");
}

// Adds every fault that it finds instead of stopping at the first. The two dates are compared only
// if both can be read, and an end equal to the start is a fault, too.
void CheckDates(const Campaign& campaign, std::vector<std::string>& errors) {
  DateTime start, end;
  if (!campaign.IsStartDateValid()) errors.push_back("Start Date isn't a valid date.");
  if (!campaign.IsEndDateValid()) errors.push_back("End Date isn't a valid date.");
  if (campaign.IsStartDateValid() && campaign.IsEndDateValid() &&
      campaign.GetEndDateTimeUtc() <= campaign.GetStartDateTimeUtc())
    errors.push_back("It ends before it begins.");
  // The fields of the week may hold anything as long as the campaign isn't weekly.
  if (!campaign.m_weeklyCampaign) return;
  if (campaign.m_weekStartHour.empty()) errors.push_back("You have to specify a Week Start Hour");
  if (campaign.m_weekEndHour.empty()) errors.push_back("You have to specify a Week end Hour");
  int first = campaign.m_weekStartDay, last = campaign.m_weekEndDay;
  // Only whether the week can be worked out matters here; start and end are thrown away. The days
  // run from 0 to 6, and the last may be less than the first: 5 and 1 are both in range.
  if (!campaign.GetWeeklyStartAndEndDate(CurrentGame::ServerTime(), start, end) || std::min(first, last) < 0 ||
      std::max(first, last) > 6)
    errors.push_back("Its days of the week can't be read.");
}

// The chances and the number of defaults are gathered in one pass. What applies to all campaigns
// comes first, then what applies to those that only switch a feature on or off.
void CheckGroups(const Campaign& campaign, std::vector<std::string>& errors) {
  const auto& groups = campaign.m_groups;
  if (groups.empty()) errors.push_back("You need to define at least one content to create a new campaign.");
  float chances = 0;
  int defaults = 0;
  for (const CampaignGroup& group : groups) chances += group.m_chance, defaults += group.m_isDefaultGroup;
  // Chances of 0.333 for each of three groups make 0.999, which is near enough; 0.5 and 0.4 make
  // 0.9 and are refused. Without groups the error above says it all, so the sum isn't complained
  // about as well.
  if (!groups.empty() && std::abs(chances - 1) > ENOUGH)
    errors.push_back("Content probabilities should sum 1f in total.");
  if (defaults > 1) errors.push_back("Only one group can be the 'Default' group");
  // Who gives a feature to everybody needs no second group.
  if (!campaign.IsYesNoCampaign() || groups.size() < 2) return;
  if (groups.size() > 2) errors.push_back("This Yes/No campaign can only have two groups");
  // Two defaults have been reported above, so with two groups exactly one is left as the default.
  if (!defaults) errors.push_back("One group has to be a 'Default' group");
}

// "m_playDaysMin": "Play days min".
std::string InWords(std::string_view field) {
  std::string words;
  // Without an underscore find gives npos, and adding 1 wraps it to 0, so the whole name is taken.
  // The casts are there because toupper and isupper mustn't be given a negative char.
  for (char c : field.substr(field.find('_') + 1))
    if (words.empty())
      words += char(std::toupper(uint8_t(c)));
    else if (std::isupper(uint8_t(c)))
      words += {' ', char(std::tolower(uint8_t(c)))};
    else
      words += c;
  return words;
}

// Picks the sentence by the side of now on which the date lies, and fills in days, hours and the
// local date. A date that is exactly now counts as past.
std::string DescribeDate(DateTime date, const char* before, const char* after) {
  TimeSpan left = date - CurrentGame::ServerTime();
  // Whole hours, without their sign: both 50.5 hours ahead and 50.5 hours ago give 50, shown as 2
  // days and 2 hours.
  int64_t hours = std::abs(int64_t(left.TotalHours()));
  return Log::Fill(left.ticks > 0 ? before : after, {std::to_string(hours / 24), std::to_string(hours % 24),
                                                     date.ToLocal().Format("dddd, dd MMMM yyyy HH:mm:ss")});
}
// Dates that can't be read are left out, as CheckDates has an error for them on the same page.
std::vector<std::string> DescribeDates(const Campaign& campaign) {
  std::vector<std::string> lines;
  if (campaign.IsStartDateValid())
    lines.push_back(DescribeDate(campaign.GetStartDateTimeUtc(), "Will start in {0} days and {1} hours. Local date {2}",
                                 "Has started {0} days and {1} hours ago. Local date {2}"));
  if (campaign.IsEndDateValid())
    lines.push_back(DescribeDate(campaign.GetEndDateTimeUtc(), "Will end in {0} days and {1} hours. Local date {2}",
                                 "Has ended {0} days and {1} hours ago. Local date {2}"));
  DateTime start, end;
  // The order matters: start and end may be read only after the call has said that it could work
  // them out.
  if (campaign.m_weeklyCampaign && campaign.GetWeeklyStartAndEndDate(CurrentGame::ServerTime(), start, end))
    lines.push_back("This week from " + start.ToLocal().Format("dddd, dd MMMM yyyy HH:mm:ss") + " to " +
                    end.ToLocal().Format("dddd, dd MMMM yyyy HH:mm:ss"));
  return lines;
}

// The short text behind a campaign's name in the lists: type, priority, whether it is switched on,
// and where now lies in its dates. Running and being within the dates are separate, so "PAUSED,
// now" can well appear.
std::string State(const Campaign& campaign) {
  DateTime now = CurrentGame::ServerTime(), start, end;
  std::string when = campaign.ItWasActive(now) ? "over" : campaign.IsActive(now) ? "now" : "to come";
  // Narrows "now" down to this week's span: "until" once it has begun, "from" while it is still
  // ahead. A campaign that is over or to come keeps its word.
  if (campaign.GetWeeklyStartAndEndDate(now, start, end) && when == "now")
    when = start <= now ? "now, until " + end.Format("dd.MM. HH:mm") : "from " + start.Format("dd.MM. HH:mm");
  return EnumName(campaign.m_type) + " " + std::to_string(campaign.m_priority) + ", " +
         (campaign.m_isRunning ? "RUNNING" : "PAUSED") + ", " + when;
}
}  // namespace

// Takes plain this, since shared_from_this doesn't work before a shared_ptr owns the object. The
// callback is therefore good only as long as the editor lives.
CampaignEditor::CampaignEditor()
    : campaigns_(std::make_shared<Campaigns>(
          "Campaigns", CampaignsManager::KEY,
          [this](CampaignCollection& now, const CampaignCollection& before) { Check(now, before); })) {}

// Both requests carry the editor in their callbacks, which keeps it alive until then receives it.
// The live events come second but before then, so no page is drawn without them.
void CampaignEditor::Load(std::function<void(std::shared_ptr<CampaignEditor>)> then) {
  auto editor = std::make_shared<CampaignEditor>();
  editor->campaigns_->Load([editor, then] {
    constexpr const char* EVENTS = LiveEventContentDownloader::LIVE_EVENT_COLLECTION_NAME;
    StaffDesk::Get().Ask(GetTitleData{{EVENTS}}, [editor, then](const GetTitleData::Answer& answer) {
      std::vector<SerializableLiveEvent> events;
      // If the answer lacks the collection, liveEvents_ stays empty and FindContentFault takes
      // every live event for unknown.
      if (answer.data.contains(EVENTS)) FromJson(answer.data.at(EVENTS), events);
      for (const SerializableLiveEvent& event : events) editor->liveEvents_.push_back(event.id);
      then(editor);
    });
  });
}

// The pointer goes into the vector, so adding or deleting a campaign can make it dangle. Use it at
// once and keep the id instead; null means that the campaign is gone.
Campaign* CampaignEditor::Find(const std::string& id) const {
  for (Campaign& campaign : campaigns_->now->m_campaigns)
    if (campaign.m_id == id) return &campaign;
  return nullptr;
}

// The reference is good until the next campaign is added or deleted. Type and name aren't checked
// here: "New campaign" passes None and no name, and CheckErrors complains until both are filled
// in.
Campaign& CampaignEditor::Add(CampaignTypes type, const std::string& name) {
  Campaign made = Campaign::Make(CurrentGame::ServerTime());
  made.m_type = type;
  made.m_descriptiveName = name;
  // Set although the campaign isn't weekly yet, so that switching "Every week" on doesn't at once
  // bring errors about missing hours.
  made.m_weekStartHour = made.m_weekEndHour = "08:00";
  made.m_groups = {EVERYBODY};
  return campaigns_->now->m_campaigns.emplace_back(std::move(made));
}

// Collects all errors for the campaign's page, while Check throws only the first, so the order
// here decides which one is told then. Another campaign of the same type and priority is in
// conflict if its dates lie wholly within these: with days 1 to 30 here, one from 10 to 12 is.
std::vector<std::string> CampaignEditor::CheckErrors(const Campaign& campaign) const {
  std::vector<std::string> errors;
  CheckDates(campaign, errors);
  if (campaign.m_descriptiveName.empty()) errors.push_back("The campaign should have a descriptive name.");
  if (campaign.m_priority < 0) errors.push_back("The priority is less than nothing.");
  // Weekly ones take turns.
  for (const Campaign& other : All())
    if (other.m_id != campaign.m_id && other.m_type == campaign.m_type && other.m_priority == campaign.m_priority &&
        !other.m_weeklyCampaign && !campaign.m_weeklyCampaign &&
        other.GetStartDateTimeUtc() >= campaign.GetStartDateTimeUtc() &&
        other.GetEndDateTimeUtc() <= campaign.GetEndDateTimeUtc())
      errors.push_back(
          Log::Fill("Dates conflict with another campaign {0} of the same type: {1} and same priority: {2}.",
                    {other.m_descriptiveName, EnumName(other.m_type), std::to_string(other.m_priority)}));
  if (campaign.m_type == CampaignTypes::None) errors.push_back("Campaign type can't be None");
  CheckGroups(campaign, errors);
  // Counts from 0, like the names "Group 0" and "Group 1" in GroupRows, so that an error can be
  // matched to its row.
  for (size_t i = 0; i < campaign.m_groups.size(); ++i)
    if (std::string fault = FindContentFault(campaign, campaign.m_groups[i]); !fault.empty())
      errors.push_back(
          Log::Fill("Group Index: {0} Name: {1} error: {2}", {std::to_string(i), campaign.m_groups[i].m_name, fault}));
  CheckBounds(campaign.m_segment, errors);
  return errors;
}

// Tells the first fault of a group's content, or nothing. It reads the text just as EditContent
// does, so what passes here can also be opened there.
std::string CampaignEditor::FindContentFault(const Campaign& campaign, const CampaignGroup& group) const {
  std::string fault;
  // A default group stands for having no campaign, so what it holds isn't looked at.
  if (group.m_isDefaultGroup) return "";
  bool holdsSomething = campaign.m_type == CampaignTypes::Offer || campaign.m_type == CampaignTypes::LiveEvent;
  if (holdsSomething && group.m_contentJson.empty()) return "it has no content yet";
  if (campaign.m_type == CampaignTypes::Offer) {
    std::vector<ShopOfferRule> offers;
    if (!FromJson(group.m_contentJson, offers, &fault)) return fault;
    if (offers.empty()) return "it has no offer";
    auto faults = OfferEditor::FindFaults(offers);
    return faults.empty() ? "" : faults[0];
  }
  // The remaining types hold nothing: whoever draws the group has the feature.
  if (campaign.m_type != CampaignTypes::LiveEvent) return "";
  CampaignContentLiveEvent content;
  if (!FromJson(group.m_contentJson, content, &fault)) return fault;
  bool isKnown = std::find(liveEvents_.begin(), liveEvents_.end(), content.m_liveEventId) != liveEvents_.end();
  return isKnown ? "" : "there is no live event \"" + content.m_liveEventId + "\"";
}

// A campaign with another content is drawn anew by its players, which its version tells them. Starting and stopping
// changes nothing for who has drawn.
void CampaignEditor::Check(CampaignCollection& now, const CampaignCollection& before) const {
  // Ids have to be unique because the old state is found by them below, and because Find stops at
  // the first match.
  std::set<std::string> ids;
  for (Campaign& campaign : now.m_campaigns) {
    if (campaign.m_id.empty() || !ids.insert(campaign.m_id).second)
      throw Cheats::Fault{"every campaign needs an id of its own"};
    auto old = std::find_if(before.m_campaigns.begin(), before.m_campaigns.end(),
                            [&](const Campaign& c) { return c.m_id == campaign.m_id; });
    if (old != before.m_campaigns.end()) {
      // The old campaign with the new running flag: if that equals the new one, nothing else has
      // changed. Such a campaign keeps its version and isn't checked, so one that has become
      // faulty meanwhile, say because its live event is gone, can still be stopped and doesn't
      // hold up the others.
      Campaign started = *old;
      started.m_isRunning = campaign.m_isRunning;
      if (SameFields(started, campaign)) continue;
    }
    if (auto errors = CheckErrors(campaign); !errors.empty())
      throw Cheats::Fault{(campaign.m_descriptiveName.empty() ? "the new one" : campaign.m_descriptiveName) + ": " +
                          errors[0]};
    // Reached only without errors, so the mark can be set for all groups.
    for (CampaignGroup& group : campaign.m_groups) group.m_contentIsValid = true;
    // Counted from the old state, not from the edited one: if version 3 was changed and a later
    // campaign throws, the next attempt gives 4 again and not 5. A new campaign has no old state
    // and counts from its own.
    campaign.m_version = (old == before.m_campaigns.end() ? campaign.m_version : old->m_version) + 1;
  }
  // Goes up even if no campaign has changed, and only after all of them have passed.
  now.m_version = before.m_version + 1;
}

// The buttons keep the id and the editor, not the reference, which may be stale by the time they
// are pressed.
Panel::Row CampaignEditor::RowOf(const Campaign& campaign) {
  auto editor = shared_from_this();
  std::string id = campaign.m_id;
  // Makes the handler for a button that turns one flag over, whichever member it is given. If the
  // campaign has been deleted, pressing does nothing.
  auto flips = [=](bool Campaign::*flag) {
    return [=] {
      if (Campaign* found = editor->Find(id)) found->*flag ^= true;
    };
  };
  // The text is made now and kept in the row, so drawing it doesn't touch the campaign again.
  Panel::Row row{campaign.m_descriptiveName, [state = State(campaign)] { return state; }};
  row.buttons = {{campaign.m_isRunning ? "Stop" : "Start", flips(&Campaign::m_isRunning)},
                 {"Edit", [=] { editor->Edit(id); }}};
  // Who keeps what he has drawn has to be told to forget it.
  if (campaign.m_isPersistent)
    row.buttons.push_back({campaign.m_forceDeleteUserCampaignLocalData ? "Forgotten" : "Forget",
                           flips(&Campaign::m_forceDeleteUserCampaignLocalData)});
  else
    row.buttons.push_back({"Delete", [=] {
                             // Takes it out of the edited collection by its id; if it is already
                             // gone, nothing happens.
                             std::erase_if(editor->campaigns_->now->m_campaigns,
                                           [&](const Campaign& c) { return c.m_id == id; });
                           }});
  return row;
}

std::vector<Panel::Row> CampaignEditor::Rows() {
  // Pointers are sorted, so the collection keeps its own order and nothing is copied. They hold
  // because no campaign is added or deleted before the rows are made.
  std::vector<const Campaign*> sorted;
  for (const Campaign& campaign : All()) sorted.push_back(&campaign);
  auto key = [](const Campaign* c) {
    // Campaigns to be forgotten go last, as false sorts before true. The minus signs turn the
    // other two around: the latest start comes first, and of priorities 2 and 5 with the same
    // start, 5 does, since -5 is less than -2.
    return std::tuple(c->m_forceDeleteUserCampaignLocalData, -c->GetStartDateTimeUtc().ticks, -c->m_priority);
  };
  std::stable_sort(sorted.begin(), sorted.end(), [&](auto* a, auto* b) { return key(a) < key(b); });
  std::vector<Panel::Row> rows{SendRow()};
  rows.push_back({"", {}, {{"New campaign", [editor = shared_from_this()] {
                              // Only the id of the added campaign is passed on, because the
                              // reference from Add doesn't last.
                              editor->Edit(editor->Add(CampaignTypes::None, "").m_id);
                            }}}});
  for (const Campaign* campaign : sorted) rows.push_back(RowOf(*campaign));
  return rows;
}

// Keeps the id, so the page can still be drawn after the campaign was deleted; CampaignRows then
// says that it is gone.
void CampaignEditor::Edit(const std::string& id) {
  Panel::Open({"Campaign", [editor = shared_from_this(), id] { return editor->CampaignRows(id); }});
}

// Gathers the offers from all groups of all offer campaigns, running or not, in the order of the
// collection. A group whose text can't be read is passed over here, as FindContentFault reports
// it.
std::vector<ShopOfferRule> CampaignEditor::Offers() const {
  std::vector<ShopOfferRule> all;
  for (const Campaign& campaign : All())
    for (const CampaignGroup& group : campaign.m_groups) {
      std::vector<ShopOfferRule> offers;
      if (campaign.m_type == CampaignTypes::Offer && FromJson(group.m_contentJson, offers))
        all.insert(all.end(), offers.begin(), offers.end());
    }
  return all;
}

// What the groups held would mean nothing to another type.
Panel::Row CampaignEditor::TypeRow(const std::string& id) {
  auto choose = [editor = shared_from_this(), id](const std::string& name) {
    Campaign* campaign = editor->Find(id);
    // Choosing the type it already has must stop here, or the groups would be thrown away for
    // nothing.
    if (!campaign || EnumName(campaign->m_type) == name) return;
    // Panel::Choose hands back a name, which is turned into its number by way of the described
    // names of the enum.
    for (auto& [known, number] : TypeOf<CampaignTypes>().names)
      if (known == name) campaign->m_type = CampaignTypes(number);
    campaign->m_groups = {EVERYBODY};
  };
  // Find isn't checked for null here, so the campaign has to exist when the row is made.
  // CampaignRows sees to that.
  return {"Type", [name = EnumName(Find(id)->m_type)] { return name; }, {{"Choose", [choose] {
                                                                            std::vector<std::string> names;
                                                                            for (auto& [name, number] :
                                                                                 TypeOf<CampaignTypes>().names)
                                                                              names.push_back(name);
                                                                            Panel::Choose("Type", names, choose);
                                                                          }}}};
}

// Errors come first, so that they are seen before the fields they are about. The check for a
// missing campaign has to stay at the top, because TypeRow and GroupRows follow the pointer
// unchecked.
std::vector<Panel::Row> CampaignEditor::CampaignRows(const std::string& id) {
  const Campaign* campaign = Find(id);
  if (!campaign) return {{"It is gone"}};
  std::vector<Panel::Row> rows;
  for (const std::string& error : CheckErrors(*campaign)) rows.push_back({"[ERROR] " + error});
  // The place is given a way to find the campaign instead of its address, so the fields still lead
  // to the right one after the vector has moved.
  Place place = Place::Of<Campaign>([editor = shared_from_this(), id] { return editor->Find(id); });
  rows.push_back(TypeRow(id));
  for (auto& [field, label] : FIELDS_OF_CAMPAIGN) rows.push_back(RecordForm::FieldRow(place, field, label));
  for (std::string& line : DescribeDates(*campaign)) rows.push_back({std::move(line)});
  // A segment with nothing changed from its defaults shuts nobody out.
  bool isForAll = SameFields(campaign->m_segment, Segment());
  rows.push_back({"For whom",
                  [isForAll] { return std::string(isForAll ? "everybody" : "some of the players"); },
                  {{"Open", [segment = place.Field("m_segment")] {
                      Panel::Open({"For whom", [segment] {
                                     std::vector<Panel::Row> rows;
                                     // A new field of Segment gets its row without a change here,
                                     // with a label made from its name.
                                     for (const Field& field : TypeOf<Segment>().fields)
                                       rows.push_back(RecordForm::FieldRow(segment, field.name, InWords(field.name)));
                                     return rows;
                                   }});
                    }}}});
  for (Panel::Row& row : GroupRows(id)) rows.push_back(std::move(row));
  // For reading only; Check is what raises it.
  rows.push_back({"Version", [version = campaign->m_version] { return std::to_string(version); }});
  return rows;
}

// Needs an existing campaign. Each group gets a row for its name and one for its chance, and the
// buttons go to the last row that the group has.
std::vector<Panel::Row> CampaignEditor::GroupRows(const std::string& id) {
  auto editor = shared_from_this();
  Place groups = Place::Of<Campaign>([editor, id] { return editor->Find(id); }).Field("m_groups");
  const Campaign& campaign = *Find(id);
  std::vector<Panel::Row> rows;
  for (size_t i = 0; i < campaign.m_groups.size(); ++i) {
    std::string name = "Group " + std::to_string(i);
    rows.push_back(RecordForm::FieldRow(groups.Item(i), "m_name", name));
    rows.push_back(RecordForm::FieldRow(groups.Item(i), "m_chance", name + ": chance"));
    // Has to come before the buttons: they are put on rows.back(), which is this row for a Yes/No
    // campaign and the chance for the others.
    if (campaign.IsYesNoCampaign())
      rows.push_back(RecordForm::FieldRow(groups.Item(i), "m_isDefaultGroup", name + ": as if there was no campaign"));
    // A default group has no content to edit, so it gets no button for it.
    if (!campaign.m_groups[i].m_isDefaultGroup)
      rows.back().buttons.push_back({"Content", [=] { editor->EditContent(id, i); }});
    rows.back().buttons.push_back({"Remove", [=] {
                                     Campaign* campaign = editor->Find(id);
                                     // The index is checked when pressed, since the group may have
                                     // been removed after the row was drawn.
                                     if (campaign && i < campaign->m_groups.size())
                                       campaign->m_groups.erase(campaign->m_groups.begin() + int64_t(i));
                                   }});
  }
  rows.push_back({"", {}, {{"New group", [=] {
                              if (Campaign* campaign = editor->Find(id)) campaign->m_groups.emplace_back();
                            }}}});
  return rows;
}

namespace {
// The text of a group as the record that it is. What can't be read is not opened, so that nobody writes over it unseen.
template <class Content>
void OpenContent(const std::string& title, std::function<std::string*()> text,
                 std::function<std::vector<Panel::Row>(std::shared_ptr<Content>)> rows) {
  // Shared by the rows and the JSON row, so that all of them work on one record, which starts with
  // its defaults if the group has no text yet.
  auto content = std::make_shared<Content>();
  std::string fault, *now = text();
  if (now && !now->empty() && !FromJson(*now, *content, &fault)) throw Cheats::Fault{"it can't be read: " + fault};
  // Compared with the record as written anew, not with the group's own text. Otherwise a mere
  // difference in spacing or order would count as a change as soon as the page is opened.
  auto known = std::make_shared<std::string>(ToJson(*content));
  Panel::Open({title, [=] {
                 // There is no OK button: changes go to the group whenever the rows are made,
                 // valid or not, and CheckErrors judges them later. The text is looked up afresh,
                 // and if the group is gone nothing is written.
                 std::string written = ToJson(*content), *kept = text();
                 if (kept && written != *known) *kept = *known = written;  // whatever has been changed since
                 std::vector<Panel::Row> all = rows(content);
                 all.push_back(RecordForm::JsonRow(Place::Of(content)));
                 return all;
               }});
}

// Puts one of them in the content's place.
template <class Preset>
Panel::Row PresetRow(std::shared_ptr<typename Preset::Content> content, std::function<void(const Preset&)> taken) {
  auto choose = [=] {
    std::vector<Panel::Row> rows;
    for (const Preset* preset : Assets::LoadAll<Preset>(Preset::FOLDER))
      rows.push_back({preset->name,
                      [preset] { return preset->m_contentDescription; },
                      {{"Take", [=] {
                          *content = StaffDesk::Get().IsPreview() ? preset->m_previewContent : preset->m_liveContent;
                          // The content is replaced first, as the callback for offers changes the
                          // ids in it. The record is overwritten where it is, because the open
                          // page shares it, and OpenContent finds the difference when it next
                          // makes its rows.
                          taken(*preset);
                          Panel::Back();
                        }}}});
    Panel::Open({"Preset", [rows] { return rows; }});
  };
  return {"Preset", {}, {{"Choose", choose}}};
}
}  // namespace

// Both helpers find the group anew by id and index at each call, and do nothing or give null if it
// is gone. That way a page left open can't write through a stale pointer.
void CampaignEditor::EditContent(const std::string& id, size_t group) {
  auto editor = shared_from_this();
  auto text = [=]() -> std::string* {
    Campaign* campaign = editor->Find(id);
    return campaign && group < campaign->m_groups.size() ? &campaign->m_groups[group].m_contentJson : nullptr;
  };
  auto take = [=](const std::string& name) {
    Campaign* campaign = editor->Find(id);
    if (campaign && group < campaign->m_groups.size()) campaign->m_groups[group].m_name = name;
  };
  const Campaign* campaign = Find(id);
  if (!campaign) throw Cheats::Fault{"the campaign is gone"};
  // Each kind of content has its own record, so the type decides which one the text is read as.
  // Types without content end in a message instead of an empty page.
  switch (campaign->m_type) {
    case CampaignTypes::None:
      throw Cheats::Fault{"Campaign type can not be NONE."};
    case CampaignTypes::Offer:
      return OpenContent<std::vector<ShopOfferRule>>("Offers", text, [=](OfferEditor::Offers offers) {
        std::vector<Panel::Row> rows = OfferEditor::Rows(offers);
        rows.push_back(PresetRow<CampaignContentOfferSO>(offers, [=](const CampaignContentOfferSO& preset) {
          take(preset.m_contentDescription);
          // A new offer each time: who has bought the last one is made this one, too.
          for (ShopOfferRule& offer : *offers) offer.id += CurrentGame::ServerTime().Format("-yyyy-MM-dd");
        }));
        return rows;
      });
    case CampaignTypes::LiveEvent:
      return OpenContent<CampaignContentLiveEvent>("Live event", text, [=](auto content) {
        Place place = Place::Of(content);
        std::vector<Panel::Row> rows{
            RecordForm::FieldRow(place, "m_liveEventId", "Live event"),
            RecordForm::FieldRow(place, "m_previewDurationHours", "Hours that it is announced before")};
        // Goes to the row of the live event's id, which has to stay first. It offers the ids that
        // Load has fetched, the same ones that FindContentFault accepts.
        rows[0].buttons = {{"Choose", [=] {
                              Panel::Choose("Live event", editor->liveEvents_,
                                            [=](const std::string& event) { content->m_liveEventId = event; });
                            }}};
        rows.push_back(PresetRow<CampaignContentLiveEventSO>(
            content, [=](const CampaignContentLiveEventSO& preset) { take(preset.m_contentDescription); }));
        return rows;
      });
    default:
      throw Cheats::Fault{"this type holds nothing: who draws the group has the feature"};
  }
}

// A shorter way to the offers: one row for each group of each offer campaign, without going
// through the campaign's page. Campaigns of other types give no rows, as the type is tested in the
// condition of the inner loop.
std::vector<Panel::Row> CampaignEditor::OfferRows() {
  auto editor = shared_from_this();
  std::vector<Panel::Row> rows{SendRow()};
  for (const Campaign& campaign : All())
    for (size_t i = 0; campaign.m_type == CampaignTypes::Offer && i < campaign.m_groups.size(); ++i)
      rows.push_back({campaign.m_descriptiveName + ", " + campaign.m_groups[i].m_name,
                      [state = State(campaign)] { return state; },
                      {{"Open", [=, id = campaign.m_id] { editor->EditContent(id, i); }}}});
  // Add gives a reference into the collection, so the flag is set on the campaign itself.
  rows.push_back(
      {"", {}, {{"New offer campaign", [editor] { editor->Add(CampaignTypes::Offer, "Offers").m_isRunning = true; }}}});
  return rows;
}
