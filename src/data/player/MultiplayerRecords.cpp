/*
 * Finds, adds and drops a player's events, match results and server messages, each by its id. The
 * records are shared pointers, so what a search or a sorted list hands out is the stored object
 * itself, and a change to it shows in the save. Results and messages stay as they were first
 * registered, while an event is replaced by its newer form. The mark of an unfinished match and
 * the time-out flag live in the preferences instead, apart from any saved game.
 */
#include "data/player/MultiplayerRecords.h"

#include "data/gladiators/FighterData.h"
#include "data/player/CurrentGame.h"
#include "engine/base/log.h"
#include "engine/files/json.h"
#include "engine/files/preferences.h"

// A linear search that gives null for an unknown id; FindOrMakeMultiplayerEvent relies on that
// null to know when to add one.
MultiplayerRecords::EventData MultiplayerRecords::SearchMultiplayerEvent(const std::string& eventName) const {
  for (const EventData& data : multiplayerEvents)
    if (data->eventId == eventName) return data;
  return nullptr;
}

MultiplayerRecords::EventData MultiplayerRecords::FindOrMakeMultiplayerEvent(const std::string& eventName) {
  if (EventData known = SearchMultiplayerEvent(eventName)) return known;
  multiplayerEvents.push_back(std::make_shared<MultiplayerEventData>());
  multiplayerEvents.back()->eventId = eventName;
  return multiplayerEvents.back();
}

// The newcomer takes the old event's slot, so the order of the list doesn't change. Whoever still
// holds the old pointer goes on with the old object.
void MultiplayerRecords::UpdateOrCreateMultiplayerEvent(EventData data) {
  for (EventData& old : multiplayerEvents)
    if (old->eventId == data->eventId) {
      // Has to run before the old event is overwritten below, as its extra data and stats are read
      // from there. The upload date is emptied after it, so that nothing copied can bring one
      // back.
      data->CopyExtraDataAndStatsFrom(*old);
      data->uploadedDate = {};
      old = std::move(data);
      return;
    }
  multiplayerEvents.push_back(std::move(data));
}

void MultiplayerRecords::DeleteMultiplayerEvent(const std::string& eventName) {
  for (auto data = multiplayerEvents.begin(); data != multiplayerEvents.end(); ++data)
    if ((*data)->eventId == eventName) {
      multiplayerEvents.erase(data);
      // Erasing invalidates the iterator, so the loop must not go on from here.
      return;
    }
  Log::Error("[ERROR] The multiplayer event with the id {0} doesn't exist and can't be deleted ", eventName);
}

std::vector<MultiplayerRecords::EventData> MultiplayerRecords::SearchFighterFromMultiplayerEvents(
    const FighterData& fighter) const {
  std::vector<EventData> found;
  // An event is listed once, even if the fighter is placed in it several times.
  for (const EventData& data : multiplayerEvents)
    if (std::any_of(data->fightersConfig.begin(), data->fightersConfig.end(),
                    [&](const auto& placed) { return placed.fighterId == fighter.id; }))
      found.push_back(data);
  return found;
}

void MultiplayerRecords::RegisterMachsResultsInLog(const std::vector<Summary>& summaries) {
  for (const Summary& summary : summaries) {
    std::string id = summary->GetId();
    // The first summary under an id wins; one that arrives again changes nothing. Entries must not
    // be null, since their id is read unchecked.
    if (!matchResultsLog.contains(id)) matchResultsLog[id] = summary;
  }
}

namespace {
// The date is a pointer to a member, so that one template serves both matchDate and deliveryDate.
// The sort is stable: records of the same date keep the order they have in the log.
template <class Record, class Date>
std::vector<Record> NewestFirst(const OrderedMap<std::string, Record>& log, Date date) {
  std::vector<Record> sorted;
  for (auto& [id, record] : log) sorted.push_back(record);
  std::stable_sort(sorted.begin(), sorted.end(),
                   [&](const Record& a, const Record& b) { return (*a).*date > (*b).*date; });
  return sorted;
}
}  // namespace

std::vector<MultiplayerRecords::Summary> MultiplayerRecords::GetMatchResultsLog() const {
  return NewestFirst(matchResultsLog, &MatchResultSummary::matchDate);
}

MultiplayerRecords::Summary MultiplayerRecords::GetMatchSummary(const std::string& id) const {
  auto found = matchResultsLog.find(id);
  if (found != matchResultsLog.end()) return found->second;
  Log::Warning("[WARNING] Match results summary with id: {0} not found", id);
  return nullptr;
}

// The log is keyed by the summary's own id, so a snapshot id has to be looked for in one summary
// after the other.
MultiplayerRecords::Summary MultiplayerRecords::GetMatchSummaryUsingMatchSnapshotId(
    const std::string& snapshotId) const {
  // Without this, an empty id would match the first summary that has no snapshot.
  if (snapshotId.empty()) return nullptr;
  for (auto& [id, summary] : matchResultsLog)
    if (summary->matchSnapshotId == snapshotId) return summary;
  Log::Error("[ERROR] No summary found with matchSnapshotId equal to :{0}", snapshotId);
  return nullptr;
}

namespace {
constexpr const char* FIGHTERS = "FIGHTER_IDS_PENALTY";
constexpr const char* FAME = "FAME_PENALTY";
constexpr const char* LIVE_EVENT = "LIVE_EVENT_ID_PENALTY";
constexpr const char* TIME_OUT = "MULTIPLAYER_TIME_OUT";
}  // namespace

// The fighters' key is the mark that ThereIsAnOnGoingMatch looks for; the event and the fame
// penalty only go with it. The three are written and cleared together.
void MultiplayerRecords::SetFightersForOnGoingMatch(const LifeByFighter& lives, int famePenalty,
                                                    const std::string& liveEventId) {
  Preferences::SetText(LIVE_EVENT, liveEventId);
  Preferences::SetText(FIGHTERS, ToJson(lives, {.typeTags = true}));
  Preferences::SetInt(FAME, famePenalty);
}

bool MultiplayerRecords::ThereIsAnOnGoingMatch() { return Preferences::Has(FIGHTERS); }

// Without a mark the result is empty. A text that can't be read is logged, but the mark stays
// until ClearFightersForOnGoingMatch.
MultiplayerRecords::LifeByFighter MultiplayerRecords::GetFighterIdsForPenalty() {
  LifeByFighter lives;
  std::string error;
  if (ThereIsAnOnGoingMatch() && !FromJson(Preferences::GetText(FIGHTERS), lives, &error))
    Log::Error("[ERROR] The unfinished match can't be read: {0}", error);
  return lives;
}

int MultiplayerRecords::GetFamePenalty() { return Preferences::GetInt(FAME); }
std::string MultiplayerRecords::GetLiveEventForPenalty() { return Preferences::GetText(LIVE_EVENT); }

// Leaves the time-out flag alone, which has its own setter.
void MultiplayerRecords::ClearFightersForOnGoingMatch() {
  for (const char* key : {LIVE_EVENT, FIGHTERS, FAME}) Preferences::Delete(key);
}

void MultiplayerRecords::SetMultiplayerTimeOut(int value) { Preferences::SetInt(TIME_OUT, value); }

bool MultiplayerRecords::LastMultiplayerOverTimeOut() { return Preferences::GetInt(TIME_OUT) == 1; }

// Keeps the first date of an enemy: after fights at 10:00 and 10:20 the list still says 10:00,
// until ClearLastFights drops the entry.
void MultiplayerRecords::AddPlayerToLastFightList(const std::string& eventId, const std::string& enemy,
                                                  DateTime serverTime) {
  auto& fights = listOfLastFightsInEvents[eventId];
  if (!fights.contains(enemy)) fights[enemy] = serverTime;
}

// An event or enemy without an entry is measured from an empty DateTime instead of being reported
// as an error.
TimeSpan MultiplayerRecords::CheckLastFight(const std::string& eventId, const std::string& enemy,
                                            DateTime serverTime) const {
  auto fights = listOfLastFightsInEvents.find(eventId);
  if (fights == listOfLastFightsInEvents.end()) return serverTime - DateTime();
  auto date = fights->second.find(enemy);
  return serverTime - (date == fights->second.end() ? DateTime() : date->second);
}

void MultiplayerRecords::ClearLastFights(const std::string& eventId, double secondsToClear, DateTime serverTime) {
  // Looking first keeps the [] below from adding an empty list for an unknown event.
  if (!listOfLastFightsInEvents.contains(eventId)) return;
  auto& fights = listOfLastFightsInEvents[eventId];
  OrderedMap<std::string, DateTime> kept;
  for (auto& [enemy, date] : fights)
    if ((serverTime - date).TotalSeconds() < secondsToClear) kept[enemy] = date;
  fights = std::move(kept);
}

void MultiplayerRecords::RegisterOnlineMessagesInLog(const std::vector<Message>& messages) {
  // A message that is delivered again doesn't replace the kept one, whose actionPerformed would be
  // lost with it.
  for (const Message& message : messages)
    if (!onlineMessagesLog.contains(message->id)) onlineMessagesLog[message->id] = message;
}

MultiplayerRecords::Message MultiplayerRecords::GetOnlineMessage(const std::string& id) const {
  auto found = onlineMessagesLog.find(id);
  if (found != onlineMessagesLog.end()) return found->second;
  Log::Warning("[WARNING] Online message with id: {0} not found", id);
  return nullptr;
}

namespace {
// A message goes only when its action was performed and its expiry has passed. One that still
// waits for its action stays, however old it is.
OrderedMap<std::string, MultiplayerRecords::Message> Unexpired(
    const OrderedMap<std::string, MultiplayerRecords::Message>& all) {
  OrderedMap<std::string, MultiplayerRecords::Message> kept;
  // A device that is ahead would forget what the server still has, and its presents would come again.
  DateTime now = CurrentGame::ServerTime();
  for (auto& [id, message] : all)
    if (!message->actionPerformed || message->dateOfExpiry.ToUtc() >= now) kept[id] = message;
  return kept;
}
}  // namespace

void MultiplayerRecords::RemoveExpiredMessages() { onlineMessagesLog = Unexpired(onlineMessagesLog); }

// Filters a copy, so expired messages are hidden here but stay in the log until
// RemoveExpiredMessages.
std::vector<MultiplayerRecords::Message> MultiplayerRecords::GetOnlineMessagesLog() const {
  return NewestFirst(Unexpired(onlineMessagesLog), &OnlineMessage::deliveryDate);
}
