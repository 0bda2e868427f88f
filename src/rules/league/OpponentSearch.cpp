/*
 * Finds an opponent for a fight and hands the finished match, or none, to a callback. Find stores
 * the wish and starts the Search routine, which goes through the list it still has, or asks the
 * backend for a new one, and tries the candidates in turn. If none will do, it may have an enemy
 * invented. A successful try leaves its match in made_, and End passes the outcome on. The list,
 * its index and those set aside outlive a single search, so a repeated Find goes on where the last
 * one stopped. The event is held by a Ref that can become empty during a wait.
 */
#include "rules/league/OpponentSearch.h"

#include "core/InternetConnectionChecker.h"
#include "core/Singleton.h"
#include "core/scenes/SceneSignals.h"
#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "data/player/UserInfo.h"
#include "engine/base/log.h"
#include "engine/base/random.h"
#include "engine/world/awaited.h"
#include "online/QevOnlineManager.h"
#include "rules/league/LeagueEvent.h"
#include "rules/league/MultiplayerEventsController.h"
#include "rules/league/MultiplayerManager.h"
#include "rules/league/OnlineMatches.h"
#include "rules/league/SeasonLog.h"
#include "services/Backend.h"
#include "services/Services.h"

DESCRIBE(OpponentSearch) {
  type.Base<Component>();
  FIELDS(generateDummyMatchIfNoEnemies);
}

namespace {
bool IsHarder(MatchDifficulties difficulty) {
  return difficulty == MatchDifficulties::HARD || difficulty == MatchDifficulties::EPIC;
}
}  // namespace

// The component lives on the object of the MultiplayerManager if there is one, and FindOrMake
// covers the time when there is none. The static Ref is tested on each call, so an emptied one is
// filled again.
OpponentSearch& OpponentSearch::Instance() {
  static Ref<OpponentSearch> instance;
  if (!instance && MultiplayerManager::Instance)
    instance = MultiplayerManager::Instance->object->GetOrAdd<OpponentSearch>();
  return *FindOrMake(instance, "OpponentSearch");
}

// Whoever was seen may come again after a fight.
void OpponentSearch::OnCreate() {
  // Neither argument is looked at, so the end of a match that wasn't found here clears the lists
  // too.
  MultiplayerEvent::OnMatchEnded.Add(this, [this](const MultiplayerEvent&, MatchResult&) { ResetCandidates(true); });
}

// Index -1 stands before the first entry, because GetNextCandidate steps forward before it reads.
// Without resetAll, those set aside stay known and are left out of the next request.
void OpponentSearch::ResetCandidates(bool resetAll) {
  enemiesCandidates.clear();
  enemiesCandidatesIndex = -1;
  if (resetAll) alreadyDiscartedCandidates.clear();
}

// With 18 candidates and index 4, five are remembered and the other 13 dropped, free to be offered
// again. Once the list is used up the index equals its size, and without the min the range would
// end one past it.
void OpponentSearch::SetSeenAside() {
  size_t seen = size_t(std::min(enemiesCandidatesIndex + 1, int(enemiesCandidates.size())));
  alreadyDiscartedCandidates.insert(alreadyDiscartedCandidates.end(), enemiesCandidates.begin(),
                                    enemiesCandidates.begin() + std::ptrdiff_t(seen));
  ResetCandidates(false);
}

// With 1000 asked, a difficulty that isn't harder reaches from 892 to 1120, HARD and EPIC from
// 1000 to 1120. An event that asks for no power falls back on that of the player's best fighters.
OpponentSearch::Reach OpponentSearch::Reach::Of(const MultiplayerEvent& event, MatchDifficulties difficulty) {
  constexpr float WIDTH = 1.12f;
  int asked = event.GetTotalPower(difficulty);
  if (asked <= 0) asked = CurrentGame::gameData->GetBestFightersPower(false);
  return {asked, IsHarder(difficulty) ? asked : int(float(asked) / WIDTH), int(float(asked) * WIDTH)};
}

// The counter is 0 during the first search, so a limit of 3 allows the counts 0, 1 and 2.
// IsLastSearch is then true from 2 on.
bool OpponentSearch::IsAllowed() const {
  return !multiplayerEvent || !multiplayerEvent->HasOpponentSearchLimit(matchDifficulty) ||
         newOpponentRequestCounter < multiplayerEvent->GetOpponentSearchLimit(matchDifficulty);
}

bool OpponentSearch::HasNextCandidate() const {
  return IsAllowed() && enemiesCandidatesIndex + 1 < int(enemiesCandidates.size());
}

bool OpponentSearch::IsLastSearch() const {
  return multiplayerEvent && multiplayerEvent->HasOpponentSearchLimit(matchDifficulty) &&
         newOpponentRequestCounter + 1 >= multiplayerEvent->GetOpponentSearchLimit(matchDifficulty);
}

std::optional<OpponentSearch::EnemyCandidate> OpponentSearch::GetNextCandidate() {
  // The index stops at the size of the list, so repeated calls at the end keep answering none.
  if (enemiesCandidatesIndex < int(enemiesCandidates.size())) ++enemiesCandidatesIndex;
  if (enemiesCandidatesIndex >= int(enemiesCandidates.size())) return std::nullopt;
  return enemiesCandidates[size_t(enemiesCandidatesIndex)];
}

void OpponentSearch::Stop() {
  search_.Stop();
  found_ = nullptr;
}

void OpponentSearch::Find(MultiplayerEvent& event, const OpponentWish& wish, Found found) {
  // A search still running is dropped along with its callback, which then gets no answer.
  Stop();
  found_ = std::move(found);
  SeasonLog::OnSearch(wish);
  newOpponentRequestCounter = wish.firstCandidate ? 0 : newOpponentRequestCounter + 1;
  // The old event and difficulty are compared here, so both must be overwritten only afterwards.
  // Another event forgets everybody, while a first search or another difficulty still remembers
  // whom the player has seen.
  if (multiplayerEvent != &event) ResetCandidates(true);
  if (wish.firstCandidate || matchDifficulty != wish.difficulty) SetSeenAside();  // they were sought for another fight
  multiplayerEvent = event;
  matchDifficulty = wish.difficulty;
  idOfMatchResultSummaryIfRevenge = wish.revengeOf;
  // A revenge has one possible opponent: Search gives up after the first try and invents nobody.
  isForced_ = !wish.revengeOf.empty();
  CurrentGame::gameData->ClearLastFights(event.GetName(), event.secondsToAttackSamePlayer, CurrentGame::ServerTime());
  if (!wish.enemyUserId.empty()) {
    Log::Info("Multiplayer Handshake against other player: UserId: {0}", wish.enemyUserId);
    // The list holds just the wished player, with the index before him, so Search finds a next
    // candidate and needn't ask the backend while the event's search limit allows it.
    ResetCandidates(true);
    enemiesCandidates = {{wish.enemyUserId}};
  }
  Log::Info("Candidates: {0} HasNextCandidate? {1}", enemiesCandidates.size(), HasNextCandidate());
  search_ = StartTask(Search());
}

void OpponentSearch::End(std::shared_ptr<MatchSnapshot> match) {
  // Going home without a match forgets everybody, so the next search begins afresh.
  if (!match) ResetCandidates(true);
  // found_ is emptied before the call, so it can't be called twice, and a new callback set from
  // inside it isn't wiped afterwards.
  if (auto found = std::exchange(found_, nullptr)) found(std::move(match));
}

// Those in reach in any order. The others come last, the nearest first: whoever refuses everybody still meets somebody.
void OpponentSearch::TakeCandidates(std::vector<PlayerProfile> players, const Reach& reach) {
  // The partition is stable because the order of the answer must survive among those out of reach.
  // The shuffle below touches only the first part: with 5 in reach, n runs from 5 down to 2.
  auto others = std::stable_partition(players.begin(), players.end(),
                                      [&](const PlayerProfile& player) { return reach.Has(player.power); });
  Random chance(uint32_t(DeviceClock::UtcNow().ticks));
  for (int n = int(others - players.begin()); n > 1; --n)
    std::swap(players[size_t(chance.Range(0, n))], players[size_t(n - 1)]);
  for (const PlayerProfile& player : players) enemiesCandidates.push_back({player.playerId});
  hasSomebodyInReach_ = others != players.begin();
}

Routine OpponentSearch::AskForCandidates(Reach reach) {
  Log::Info(
      "DOING MATCHMAKING: {0} WANTED: {1} IGNORE ONLINE PLAYERS: {2} Matchmaking Value: {3} PlayerFame:{4} ELO: {5}",
      multiplayerEvent->matchmakingLeaderboard.leaderboardName, MATCHAMKING_NUM_RESULTS,
      multiplayerEvent->ignoreOnlinePlayersForMatchmaking, reach.asked, CurrentGame::User()->GetFame(),
      MultiplayerManager::Instance ? MultiplayerManager::Instance->GetEloModifier() : 1);
  // Only the harder difficulties send a lower bound. For the others 0 goes out, and TakeCandidates
  // puts whoever is too weak behind those in reach.
  FindOpponents request{reach.asked, MATCHAMKING_NUM_RESULTS, {}, IsHarder(matchDifficulty) ? reach.least : 0};
  request.shielded = !multiplayerEvent->useShield;
  for (const EnemyCandidate& seen : alreadyDiscartedCandidates) request.except.push_back(seen.UserId);
  Awaited<BackendResult<FindOpponents::Answer>> asked;
  // Offline, an empty result is handed in at once, so the code below goes the same way as after an
  // answer without players.
  if (QevOnlineManager::IsOnline())
    Services::Get().backend.Ask(request, asked.Taker());
  else
    asked.Taker()({});
  co_await asked.Within(LONGEST_ANSWER);
  TakeCandidates(asked.Get() ? asked.Get()->answer.players : std::vector<PlayerProfile>(), reach);
}

Routine OpponentSearch::Search() {
  made_ = nullptr;
  if (!HasNextCandidate()) {
    SetSeenAside();
    const std::string event = multiplayerEvent->GetName();  // which may leave the board at any wait
    co_await AskForCandidates(Reach::Of(*multiplayerEvent, matchDifficulty));
    // Who has seen all of that strength meets somebody invented, and later all of them again.
    if (!hasSomebodyInReach_ && !alreadyDiscartedCandidates.empty()) ResetCandidates(true);
    if (enemiesCandidates.empty())
      Log::Warning("[WARNING] No adversary found for event {0} around fame {1}", event, CurrentGame::User()->GetFame());
  }
  // The event is tested before each candidate, since it may have gone during the request or the
  // previous try. A try that fails leaves made_ empty, and the loop moves on.
  for (std::optional<EnemyCandidate> candidate; multiplayerEvent && (candidate = GetNextCandidate());) {
    Log::Info("TRYING WITH NEXT CANDIDATE: {0} Index: {1}", candidate->ToString(), enemiesCandidatesIndex);
    co_await TryCandidate(*candidate);
    if (made_ || isForced_) break;
  }
  if (made_) co_return End(made_);
  Log::Info("No more candidates left. Cancel combat.");
  // The arena sends everybody home who has no connection, so nobody is invented for him. What is known may be old.
  if (Ref<InternetConnectionChecker> probe = InternetConnectionChecker::Instance) {
    probe->PerformInternetCheck();
    Wait answered = Until([probe] { return !probe || !probe->DoingCheck(); }, InternetConnectionChecker::LONGEST_PROBE);
    co_await answered;
  }
  bool isOnline = QevOnlineManager::IsOnline();
  // The event is tested again after the wait for the probe, as it is dereferenced below.
  bool invents = isOnline && generateDummyMatchIfNoEnemies && !isForced_ && multiplayerEvent && IsAllowed();
  End(invents ? OnlineMatches::GenerateOnlineMatchWithDummyEnemy(*multiplayerEvent, CurrentGame::ServerTime(),
                                                                 matchDifficulty)
              : nullptr);
}

Routine OpponentSearch::TryCandidate(EnemyCandidate candidate) {
  if (candidate.UserId == CurrentGame::UserId()) co_return;
  Log::Info("Downloading enemy info: {0}, DOWNLOAD RETRY:{1} FOR EVENT: {2} REVENGE:{3}", candidate.UserId, 0,
            multiplayerEvent->GetName(), idOfMatchResultSummaryIfRevenge);
  struct Answers {
    int waiting = 2;
    std::shared_ptr<GrownPlayer> opponent;
    bool isRefreshed = false;
  };
  // Both callbacks share ownership of the answers, so one that comes after the time limit, or
  // after the search was stopped, still writes to a living object.
  auto answers = std::make_shared<Answers>();
  OtherPlayer::Load(candidate.UserId, [answers](std::shared_ptr<GrownPlayer> opponent) {
    answers->opponent = std::move(opponent);
    --answers->waiting;
  });
  auto refreshed = [answers](bool works) {
    answers->isRefreshed = works;
    --answers->waiting;
  };
  if (MultiplayerEventsController* events = MultiplayerEventsController::Instance)
    events->RetrieveAndUpdateMultiplayerEvent(*multiplayerEvent, refreshed);
  else
    refreshed(true);
  Wait answered = Until([answers] { return answers->waiting == 0; }, LONGEST_ANSWER);
  co_await answered;
  if (!multiplayerEvent) co_return;
  DateTime now = CurrentGame::ServerTime();
  // A refresh that failed or came too late gives a reason as well, so an event with online data
  // isn't played on old knowledge.
  std::string reason = answers->isRefreshed ? multiplayerEvent->CanBePlayed(now) : "it is unknown";
  if (multiplayerEvent->IsCreatedWithOnlineData() && !reason.empty()) {
    Log::Error(
        "[ERROR] Event couldn't be played because some conditions changed during matchmaking and can't be played: {0}",
        reason);
    // The obstacle lies in the event and not in this opponent, so the flag ends the whole search:
    // no other candidate is tried and nobody is invented.
    isForced_ = true;
    co_return;
  }
  if (answers->waiting > 0 || !answers->opponent) co_return Log::Error("[ERROR] Can't download enemy info");
  const GrownPlayer& opponent = *answers->opponent;
  // This has to come before the match is made: WhyNot makes sure that the league defence exists,
  // which is dereferenced below.
  if (std::string fault = WhyNot(opponent); !fault.empty()) co_return Log::Warning(fault);
  Log::Info("MULTIPLAYER COMBAT HANDSHAKE SUCCESS! Now check for enemy data errors");
  auto defence = opponent.game->SearchMultiplayerEvent(LeagueEvent::Get().GetName());
  made_ = OnlineMatches::GenerateOnlineMatch(*multiplayerEvent, *opponent.user, *defence, *opponent.game,
                                             matchDifficulty, now, idOfMatchResultSummaryIfRevenge);
  // A match without an arena or without enemy fighters counts as a failed try.
  if (made_->scene.empty() || made_->enemyInfo->fighters.empty()) made_ = nullptr;
}

// An empty string means that he can be fought.
std::string OpponentSearch::WhyNot(const GrownPlayer& opponent) const {
  const UserInfo& own = *CurrentGame::User();
  const std::string& who = opponent.user->GetUserId();
  if (opponent.user->GetCompatibilityVersion() != own.GetCompatibilityVersion())
    return Log::Fill(
        "[WARNING] The user: {0} has a different compatibility version: Me:{1} Other:{2}",
        {who, std::to_string(own.GetCompatibilityVersion()), std::to_string(opponent.user->GetCompatibilityVersion())});
  const std::string league = LeagueEvent::Get().GetName();
  auto defence = opponent.game->SearchMultiplayerEvent(league);
  if (!defence) return Log::Fill("[WARNING] Player: {0} isn't participating in this League Event: {1}", {who, league});
  for (auto& placed : defence->fightersConfig)
    if (!opponent.game->GetFighter(placed.fighterId))
      return Log::Fill("[WARNING] Player: {0} has a fighter in the defensive configuration that no longer exist: {1}",
                       {who, placed.fighterId});
  const GameData &mine = *CurrentGame::gameData, &theirs = *opponent.game;
  // Name and banner must both agree, so two clans that merely share a name aren't mates, nor are
  // two players without a clan.
  bool areMates =
      !mine.clanName.empty() && mine.clanName == theirs.clanName && mine.bannerBase64 == theirs.bannerBase64;
  if (areMates && !multiplayerEvent->pairUsersOfSameClan)
    return Log::Fill("[WARNING] Player and enemy belong to the same clan: {0}. Discarting player", {mine.clanName});
  return "";
}
