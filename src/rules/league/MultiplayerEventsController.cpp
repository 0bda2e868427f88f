/*
 * Keeps the events the player can know, local ones and those from the online board, and brings in
 * the results of attacks on him. The board is fetched into serverCachedEvents_, updating known
 * events in place so that pointers to them last. Attacks from the server wait in
 * listOfNewMatchResults_ until they are processed, which moves them to the saved log, changes the
 * fame and, after an upload, lets the server forget them. The player's own attacks go straight
 * into the same log, which is kept to a maximum length by removing entries along with their
 * replays.
 */
#include "rules/league/MultiplayerEventsController.h"

#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "data/player/UserInfo.h"
#include "data/resources/QevResourcesManager.h"
#include "data/storage/SaveSoon.h"
#include "engine/base/log.h"
#include "engine/files/background.h"
#include "online/PfLeaderboard.h"
#include "online/QevOnlineManager.h"
#include "online/TitleCollections.h"
#include "rules/city/Building.h"
#include "rules/league/LeagueEvent.h"
#include "rules/league/LeagueReplays.h"
#include "rules/league/OnlineMatches.h"
#include "rules/league/server/LeagueRequests.h"
#include "rules/matches/DecidedMatches.h"
#include "services/Backend.h"
#include "services/Services.h"

DESCRIBE(MultiplayerEventsController) {
  type.Base<Component>();
  FIELDS(maxResultsSummariesLogLength);
}

Ref<MultiplayerEventsController> MultiplayerEventsController::Instance;
Event<> MultiplayerEventsController::OnNewMultiplayerResultsRequestEnds;

namespace {
using BoardEntries = std::vector<MultiplayerEventBoardEntry>;

void AskForBoard(Reply<bool, const BoardEntries&> answer) {
  // Offline callers get an answer as well, through Background::OnMainThread, with false and no
  // entries.
  if (!QevOnlineManager::IsOnline()) return Background::OnMainThread([answer] { answer(false, {}); });
  TitleCollections::GetCollection(MultiplayerEventsController::MULTIPLAYER_EVENTS_BOARD_COLLECTION_NAME,
                                  std::move(answer));
}

// The server only knows who won: what that is worth follows from the game's own rules.
void AddFame(MatchResultSummary& summary, const MultiplayerEvent& event) {
  // A difference that came with the summary is kept; only 0 counts as not yet worked out.
  if (summary.attackerFameDiff != 0) return;
  auto dataOf = [](const MatchResultSummary::UserDetails& side) {
    return BaseMatch::PlayerCombatDataForFameAndXp{side.totalPower, side.combatPowerMean, side.playerPower, side.fame};
  };
  summary.attackerFameDiff = event.GetFame(summary.difficulty, dataOf(summary.attacker), dataOf(summary.defender),
                                           summary.winnerId == summary.attacker.playerId);
}

void SortNewestFirst(MultiplayerEventsController::Summaries& all) {
  std::stable_sort(all.begin(), all.end(), [](auto& a, auto& b) { return a->matchDate > b->matchDate; });
}

// The others of an event see at once how far the player has come. What gets lost here comes when he looks himself.
void TellScore(const MultiplayerEvent& event) {
  const std::string& board = event.rankingLeaderboard.leaderboardName;
  // The league isn't a ScoredEvent and sends nothing here.
  if (!dynamic_cast<const ScoredEvent*>(&event) || board.empty() || !QevOnlineManager::IsOnline()) return;
  PfLeaderboard::UpdateStatisticPoint({{board, event.GetScore1(board, true)}}, {});
}
}  // namespace

void MultiplayerEventsController::OnCreate() {
  Instance = this;
  localMultiplayerEvents_ = MultiplayerEvent::LoadAllEvents();
  // Needs the local events loaded above, since it walks through them; those of the board are
  // cleared when it arrives.
  ClearExpiredMultiplayerEventsData(true);
  MultiplayerEvent::OnMatchEnded.Add(this, &MultiplayerEventsController::KeepOwnFight);
  MultiplayerEvent::OnMatchEnded.Add(this, [](const MultiplayerEvent& event, MatchResult&) { TellScore(event); });
  // A plain static function without an owner, so EventOf has to look up Instance by itself.
  DecidedMatches::eventOfBoard = &MultiplayerEventsController::EventOf;
  Building::onBuildingTask.Add(this, &MultiplayerEventsController::OnBuildingTask);
}

// The event is static and would otherwise keep its listeners beyond this component.
void MultiplayerEventsController::OnDestroy() { OnNewMultiplayerResultsRequestEnds.Clear(); }

// ---- Events

MultiplayerEvent* MultiplayerEventsController::GetLocalEvent(const std::string& id) const {
  for (MultiplayerEvent* event : localMultiplayerEvents_)
    if (event->GetName() == id) return event;
  Log::Info("[Log] MultiplayerEvent: {0} not found in the list of local events.", id);
  return nullptr;
}

// Null until the board has been fetched, and also for an event that has since left it, even though
// leftTheBoard_ still holds the object.
MultiplayerEvent* MultiplayerEventsController::GetCachedEventFromServer(const std::string& id) const {
  for (const EventPtr& event : serverCachedEvents_)
    if (event->GetName() == id) return event.get();
  Log::Error(
      "[ERROR] MultiplayerEvent: {0} not found in the list of cached events. Check if "
      "RetrieveMultiplayerEventsBoardEntries has been called",
      id);
  return nullptr;
}

MultiplayerEvent* MultiplayerEventsController::Find(const std::string& id) const {
  return MultiplayerEvent::IsOfBoard(id) ? GetCachedEventFromServer(id) : GetLocalEvent(id);
}

BaseMatch* MultiplayerEventsController::EventOf(const MatchSnapshot& match) {
  // Owns the ended event loaded last: its pointer holds until a later call loads another one.
  static EventPtr ended;
  if (!Instance || !Instance->knowsBoard_) return nullptr;
  for (const EventPtr& event : Instance->serverCachedEvents_)
    if (event->GetResourcesFolder() == match.originalBaseMatchReference) return event.get();
  const std::string folder = MultiplayerEvent::MULTIPLAYER_EVENTS_FOLDER;
  // The folder is cut off the front of the reference, which therefore has to begin with it.
  ended = MultiplayerEvent::LoadEndedEvent(match.originalBaseMatchReference.substr(folder.size()));
  return ended.get();
}

std::vector<MultiplayerEvent*> MultiplayerEventsController::GetKnownEvents() const {
  std::vector<MultiplayerEvent*> all = localMultiplayerEvents_;
  for (const EventPtr& event : serverCachedEvents_) all.push_back(event.get());
  return all;
}

// Leaves the events that still go on but where the player's record belongs to another season than
// the current one. Events he never entered have no record and drop out.
std::vector<MultiplayerEvent*> MultiplayerEventsController::GetOutdadedEvents() const {
  std::vector<MultiplayerEvent*> all = GetKnownEvents();
  const UserInfo* user = CurrentGame::User();
  DateTime now = CurrentGame::ServerTime();
  std::erase_if(all, [&](const MultiplayerEvent* event) {
    auto record = CurrentGame::gameData ? CurrentGame::gameData->SearchMultiplayerEvent(event->GetName()) : nullptr;
    return !user || !record || event->HasEnded(now) > 0 ||
           !record->IsOutdated(event->GetCurrentSeasonConfigIndex(*user, now));
  });
  return all;
}

void MultiplayerEventsController::RetrieveMultiplayerEventsBoardEntries(Reply<const std::vector<EventPtr>&> answer) {
  AskForBoard({this, [this, answer](bool works, const BoardEntries& entries) {
                 if (works) TakeBoard(entries);
                 // Also after a failure, then with the events known from before.
                 answer(serverCachedEvents_);
               }});
}

// Whoever shows or fights an event goes on with the same, also when it has left the board meanwhile.
void MultiplayerEventsController::TakeBoard(const std::vector<MultiplayerEventBoardEntry>& entries) {
  // With A and B known and B and C on the board, made becomes B and C: B is the old object with
  // new data, C is loaded, and A goes to leftTheBoard_.
  std::vector<EventPtr> made;
  for (auto& entry : entries) {
    auto known = std::find_if(serverCachedEvents_.begin(), serverCachedEvents_.end(),
                              [&](auto& event) { return event->GetMultiplayerBoardEntryId() == entry.id; });
    if (known != serverCachedEvents_.end()) (*known)->UpdateWithMultiplayerEventBoardEntry(entry);
    EventPtr event = known != serverCachedEvents_.end() ? *known : MultiplayerEvent::LoadEvent(entry);
    if (event) made.push_back(event);
  }
  // Has to run before the old list is replaced. The raw pointers given out by Find and
  // GetKnownEvents stay valid because leftTheBoard_ shares the ownership.
  for (const EventPtr& event : serverCachedEvents_)
    if (std::ranges::count(made, event) == 0) leftTheBoard_.push_back(event);
  serverCachedEvents_ = std::move(made);
  // An empty board counts as known too, so EventOf then goes on to look for an ended event.
  knowsBoard_ = true;
  ClearExpiredMultiplayerEventsData(false);
}

void MultiplayerEventsController::RetrieveAndUpdateMultiplayerEvent(MultiplayerEvent& event, Reply<bool> answer) {
  if (!event.IsCreatedWithOnlineData()) return answer(true);
  const std::string id = event.GetMultiplayerBoardEntryId();
  TitleCollections::GetCollectionEntry<MultiplayerEventBoardEntry>(
      MULTIPLAYER_EVENTS_BOARD_COLLECTION_NAME, id,
      [event = Ref(&event), id, answer](bool, const MultiplayerEventBoardEntry* entry) {
        // The event may be gone by the time the answer comes, which the Ref shows.
        if (!event) return answer(false);
        if (entry)
          event->UpdateWithMultiplayerEventBoardEntry(*entry);
        else
          Log::Error("[ERROR] Can't retrieve MultiplayerEventBoardEntry {0}, {1}",
                     MULTIPLAYER_EVENTS_BOARD_COLLECTION_NAME, id);
        answer(entry != nullptr);
      });
}

void MultiplayerEventsController::ClearExpiredMultiplayerEventsData(bool local) {
  if (!CurrentGame::gameData) return;
  // One moment in time serves for all events. Both places have to be cleared, the game's record
  // and the user's own entry.
  auto clear = [now = CurrentGame::ServerTime()](const MultiplayerEvent& event) {
    if (!event.isAvailable || !event.HasExpired(now)) return;
    GameData& game = *CurrentGame::gameData;
    if (game.SearchMultiplayerEvent(event.GetName())) game.DeleteMultiplayerEvent(event.GetName());
    if (UserInfo* user = CurrentGame::User()) user->GetMultiplayerEvents().erase(event.GetName());
  };
  if (local)
    for (MultiplayerEvent* event : localMultiplayerEvents_) clear(*event);
  else
    for (const EventPtr& event : serverCachedEvents_) clear(*event);
}

// ---- Results

void MultiplayerEventsController::CheckForNewMultiplayerResults() {
  if (!QevOnlineManager::IsOnline()) {
    Log::Error("[ERROR] Error retrieving match results: {0}", false);
    // Raised without a connection too, so whoever waits for the end of the request is not left
    // waiting.
    return OnNewMultiplayerResultsRequestEnds.Raise();
  }
  if (!knowsBoard_) RetrieveMultiplayerEventsBoardEntries({});  // the player may defend in one of them
  auto take = [this](const BackendResult<GetAttacks::Answer>& result) {
    // Every attack is taken in before the listeners hear of the end, so they find the full list.
    for (auto& attack : result.answer.attacks) TakeAttack(attack.number, attack.summary);
    OnNewMultiplayerResultsRequestEnds.Raise();
  };
  Services::Get().backend.Ask(GetAttacks{}, {this, take});
}

void MultiplayerEventsController::TakeAttack(int64_t number, const std::string& told) {
  // Counted before reading, so attacks that are unreadable or refused also go into the number
  // given to ForgetAttacks. Numbers 7, 9 and 8 leave 9.
  lastAttack_ = std::max(lastAttack_, number);
  auto summary = std::make_shared<MatchResultSummary>();
  std::string fault;
  if (!FromJson(told, *summary, &fault))
    Log::Error("[ERROR] An attack can't be read: {0}", fault);
  else if (summary->defender.playerId == CurrentGame::UserId())
    TryRegisterNewMatchResult(summary);
}

bool MultiplayerEventsController::TryRegisterNewMatchResult(const Summary& summary) {
  if (summary->compatibilityVersion == 0) summary->compatibilityVersion = CurrentGame::compatibilityVersion;
  if (!summary->IsCompatibleWithCurrentVersion()) {
    Log::Info(
        "Ignoring MatchResult because isn't compatible with the current version: Current: {0} vs MatchResultVersion: "
        "{1}",
        CurrentGame::compatibilityVersion, summary->compatibilityVersion);
    return false;
  }
  std::string id = summary->GetId();
  // The server tells attacks again until it is asked to forget them, so the id is looked for both
  // among the waiting ones and in the saved log.
  bool waits = std::any_of(listOfNewMatchResults_.begin(), listOfNewMatchResults_.end(),
                           [&](auto& other) { return other->GetId() == id; });
  if (waits || CurrentGame::gameData->matchResultsLog.contains(id)) return false;
  Log::Info("REGISTERING MATCH RESULT: ");
  for (auto& [who, side] : {std::pair{"ATTACKER", &summary->attacker}, {"DEFENDER", &summary->defender}}) {
    Log::Info("{0}: {1}", who, side->name);
    Log::Info("{0} FAME: {1}", who, side->fame);
    Log::Info("{0} COMBAT POWER MEAN: {1}", who, side->combatPowerMean);
    Log::Info("{0} POWER: {1}", who, side->playerPower);
  }
  // Done before queueing, since the player's fame is later summed from these summaries. If the
  // event isn't found, the difference stays as it was told.
  if (const MultiplayerEvent* event = Find(summary->eventId)) AddFame(*summary, *event);
  listOfNewMatchResults_.push_back(summary);
  return true;
}

int MultiplayerEventsController::GetFameFromResults(const Summaries& results) {
  int fame = 0;
  // What the attacker wins the player loses: differences of 12 and -5 give -12 + 5 = -7.
  for (const Summary& result : results) fame -= result->attackerFameDiff;
  return fame;
}

void MultiplayerEventsController::CompletelyRemoveMatchResult(const MatchResultSummary& summary) {
  GameData& game = *CurrentGame::gameData;
  std::string id = summary.GetId();
  // An unclaimed reward is paid before its summary disappears, so making room in the log doesn't
  // swallow it.
  if (auto kept = game.matchResultsLog.contains(id) ? game.GetMatchSummary(id) : nullptr; kept && !kept->rewardClaimed)
    ClaimOnlineMatchReward(*kept);
  LeagueReplays::Delete(summary.uploadId);
  game.RemoveMatchSummary(id);
}

// Lost to an attacker who can still be found, in an event that goes on.
bool MultiplayerEventsController::CanBeAvenged(const MatchResultSummary& attack) const {
  bool isOpen = attack.attacker.playerId != CurrentGame::UserId() && !attack.IAmTheWinner() && !attack.IsAvenged() &&
                attack.attacker.DataIsValidForRevenge();
  return isOpen && std::ranges::any_of(GetKnownEvents(), [&](const MultiplayerEvent* event) {
           return event->GetName() == attack.eventId && event->HasEnded(CurrentGame::ServerTime()) <= 0;
         });
}

// The oldest go first.
void MultiplayerEventsController::MakeRoomInLog(int coming) {
  Summaries log = CurrentGame::gameData->GetMatchResultsLog();
  // With 48 kept, 5 coming and a maximum of 50, 48 + 5 - 50 = 3 go. It is never more than there
  // are, and a negative number removes nothing.
  int tooMany = std::min(int(log.size()), int(log.size()) + coming - maxResultsSummariesLogLength);
  // Works on its own list of shared pointers, so entries can leave the saved log during the walk,
  // which starts at the end of the list.
  for (int i = 0; i < tooMany; ++i) CompletelyRemoveMatchResult(*log[log.size() - 1 - size_t(i)]);
}

// Where the player attacked there is nothing to claim, but something to watch.
void MultiplayerEventsController::KeepOwnFight(const MultiplayerEvent& event, MatchResult& result) {
  auto summary = std::make_shared<MatchResultSummary>(MatchResultSummary::CreateInstance(result, event.GetName()));
  // Keeps CompletelyRemoveMatchResult from paying for it later.
  summary->rewardClaimed = true;
  summary->uploadId = LeagueReplays::Keep(result);
  // Room is made first, so the new fight isn't among those that can be removed.
  MakeRoomInLog(1);
  CurrentGame::gameData->RegisterMachsResultsInLog({summary});
}

MultiplayerEventsController::Summaries MultiplayerEventsController::ProcessAndRetrieveNewMultiplayerResults(
    bool process, Summaries& log, int& fameDifference) {
  GameData& game = *CurrentGame::gameData;
  // With process false this is a mere look: the waiting results stay, and neither fame nor log
  // changes.
  Summaries arrived = listOfNewMatchResults_;
  fameDifference = 0;
  if (process) MakeRoomInLog(int(arrived.size()));
  // Read after room was made and before the new ones are registered, so the log handed back
  // doesn't repeat the returned results.
  log = game.GetMatchResultsLog();
  if (process) {
    game.RegisterMachsResultsInLog(arrived);
    fameDifference = GetFameFromResults(arrived);
    CurrentGame::User()->AddFame(fameDifference);
    listOfNewMatchResults_.clear();
    // The server keeps them until it has the city that knows them. Told twice they are known by now.
    if (int64_t last = std::exchange(lastAttack_, 0))
      WhenUploaded({this, [last] {
                      if (QevOnlineManager::IsOnline()) Services::Get().backend.Ask(ForgetAttacks{last});
                    }});
    if (!arrived.empty()) UpdateAllLeaderboardsScores(LeaderboardUptdateTrigger::ANY_MATCH);
  }
  SortNewestFirst(arrived);
  SortNewestFirst(log);
  return arrived;
}

void MultiplayerEventsController::UpdateAllLeaderboardsScores(LeaderboardUptdateTrigger trigger) const {
  if (!QevOnlineManager::IsOnline()) return;
  // Only local events with a local score that answers to this trigger matter; without one no
  // upload is asked for.
  bool isAffected = std::any_of(localMultiplayerEvents_.begin(), localMultiplayerEvents_.end(), [&](auto* event) {
    return std::any_of(event->updateScoreInfo.begin(), event->updateScoreInfo.end(),
                       [&](auto& score) { return score.isLocal && score.HasToSendScores(trigger); });
  });
  if (isAffected) SaveAndUploadSoon("SeasonMatch");  // the scores follow the upload
}

// The new level is in the records a moment later.
void MultiplayerEventsController::OnBuildingTask(Building& building, Veltrin::TaskManaging::Task& task) {
  using enum Veltrin::TaskManaging::Status;
  bool isDone = task.status == COMPLETED || task.status == QUICK_COMPLETED;
  // Only the headquarters count, and only once their upgrade is done, quickly or not; nothing is
  // sent while spectating.
  if (!building.isHeadQuarter || task.type != TaskTypes::UPGRADE || !isDone || CurrentGame::isSpectator) return;
  After(1, [this] { UpdateAllLeaderboardsScores(LeaderboardUptdateTrigger::HQ_LEVEL_UP); });
}

void MultiplayerEventsController::ClaimOnlineMatchReward(MatchResultSummary& summary) {
  // Marked before anything is paid, so a second call earns nothing.
  if (std::exchange(summary.rewardClaimed, true)) return;
  int amount = OnlineMatches::GetHardsCoindsForOnlineMatchs(summary);
  if (QevResourcesManager* resources = QevResourcesManager::Instance; resources && amount > 0)
    resources->Earn(ResourceTypes::HARD_COIN, amount);
}
