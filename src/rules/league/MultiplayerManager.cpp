/*
 * Keeps the player's points, table and rating in step with the server. A timer either starts
 * Fetch, which asks two questions at once and takes over both answers together, or sends what
 * waits in the two outboxes. A finished match changes the rating, raises the points here at once
 * and leaves a report, whose answer later replaces the points with the server's. An ended season
 * stays until ClaimPrize has written its number into the saved game; the server is asked to forget
 * it after an upload.
 */
#include "rules/league/MultiplayerManager.h"

#include "data/matches/MatchResult.h"
#include "data/player/CurrentGame.h"
#include "data/player/LiveData.h"
#include "data/player/MultiplayerRecords.h"
#include "data/player/UserLocalData.h"
#include "data/storage/SaveSoon.h"
#include "engine/base/log.h"
#include "engine/files/assets.h"
#include "online/QevOnlineManager.h"
#include "rules/league/Defence.h"
#include "rules/league/LeagueEvent.h"
#include "rules/league/SeasonLog.h"
#include "rules/rewards/RewardsRegistry.h"
#include "rules/shop/ShopManager.h"
#include "services/Backend.h"
#include "services/Services.h"

DESCRIBE(MultiplayerManager) {
  type.Base<Component>();
  FIELDS(arenaLevel, m_minPointsToWinPrize);
  type.Operation("Initialize", &MultiplayerManager::Initialize);
}

Ref<MultiplayerManager> MultiplayerManager::Instance;
Event<> MultiplayerManager::OnRefresh;

namespace {
constexpr const char* PRIZE_SEASON = "PRIZE_SEASON";  // the last season that the player has taken note of
constexpr int STEP_OF_PRIZES = 250;

// Gives 0 without a game or a record, so that a season numbered from 1 still counts as not taken.
int LastSeasonTaken() {
  auto record =
      CurrentGame::gameData ? CurrentGame::Multiplayer().SearchMultiplayerEvent(LeagueEvent::Get().GetName()) : nullptr;
  return record ? record->GetScore(PRIZE_SEASON) : 0;
}
}  // namespace

void MultiplayerManager::OnCreate() {
  // A second component subscribes to nothing; otherwise one match would be counted and reported
  // twice.
  if (Instance) return;
  Instance = this;
  m_rewards = Assets::LoadTable<MultiplayerPrize>("Balance/LeaguePrizes");
  if (auto rating = Assets::LoadTable<EloConfiguration>("Balance/LeagueRating"); !rating.empty())
    m_eloConfiguration = rating.front();
  MultiplayerEvent::OnMatchEnded.Add(this, &MultiplayerManager::OnMatchEnded);
  ShopManager::OnStorePurchaseSuccesfull.Add(
      this, [this](const TarskShopItem&, bool isValid, const std::string& transaction) {
        OnStorePurchase(transaction, isValid);
      });
  constexpr float SECONDS_BETWEEN_LOOKS = 5;
  Every(SECONDS_BETWEEN_LOOKS, [this] {
    // Once the season is over, a look asks without the pauses of IsOutdated, as long as no fetch
    // runs. Before that it takes a new sign-in or missing data, and IsOutdated must agree. Fetch
    // sends the reports itself, hence the return below.
    bool isOver = m_seasonEnd.IsSet() && TimeLeft().ticks < 0;
    bool asks = isOver ? !isFetching_ : (HasToGreet() || !HasData()) && IsOutdated();
    if (asks && QevOnlineManager::IsOnline()) return RefreshServerData();
    SendReports();
  });
}

bool MultiplayerManager::HasArena() {
  const UserInfo* user = CurrentGame::User();
  bool isAsked = CurrentGame::userSaveGame && CurrentGame::userSaveGame->forceMultiplayerTutorial;
  // GetLevel counts from 0 and arenaLevel from 1: with an arenaLevel of 3, level 2 is enough.
  return user && Instance && (isAsked || user->GetLevel() + 1 >= Instance->arenaLevel);
}

void MultiplayerManager::Initialize() {
  if (QevOnlineManager::IsOnline()) RefreshServerData();
}

TimeSpan MultiplayerManager::TimeLeft() const { return m_seasonEnd - CurrentGame::ServerTime(); }

// Answers get lost, and while the game sleeps, days may pass.
bool MultiplayerManager::IsOutdated() const {
  constexpr double BETWEEN_QUESTIONS = 10, OLD = 600;
  // The absolute value lets a clock that was set back count as time passed, too. With data told
  // 300 seconds ago the answer is no; without data, 11 seconds since the last question are enough.
  auto secondsSince = [](DateTime moment) { return std::abs((CurrentGame::ServerTime() - moment).TotalSeconds()); };
  return !isFetching_ && secondsSince(asked_) > BETWEEN_QUESTIONS && (!hasData_ || secondsSince(told_) > OLD);
}

void MultiplayerManager::RefreshServerData() {
  fetch_.Stop();
  // A stopped fetch does not get to the line that clears this, and the timer would wait for it.
  isFetching_ = false;
  fetch_ = StartTask(Fetch());
}

Routine MultiplayerManager::Fetch() {
  Log::Info("[Multiplayer] Fetching Shard Data");
  // Set before the look at the connection, so that a vain attempt starts the pause of ten seconds
  // as well.
  asked_ = CurrentGame::ServerTime();
  if (!QevOnlineManager::IsOnline()) {
    Log::Info("No connection! Aborting shard data fetch");
    co_return;
  }
  isFetching_ = true;
  SendReports();
  if (auto defence = CurrentGame::Multiplayer().SearchMultiplayerEvent(LeagueEvent::Get().GetName()))
    Defence::Tell(*defence, LeagueEvent::Get().GetEndDate());
  struct Answers {
    int waiting = 2;
    BackendResult<GetLeague::Answer> league;
    bool hasTable = false;
    ::Leaderboard table;
  };
  // Shared with both callbacks: an answer that comes after the timeout, or after this routine was
  // stopped, still has a place to be written to.
  auto answers = std::make_shared<Answers>();
  Backend& server = Services::Get().backend;
  server.Ask(GetLeague{}, [answers](const auto& answer) { answers->league = answer, --answers->waiting; });
  QevOnlineManager::Instance->GetShard([answers](bool works, const ::Leaderboard& table) {
    answers->hasTable = works;
    answers->table = table;
    --answers->waiting;
  });
  Wait answered = Until([answers] { return answers->waiting == 0; }, TIMEOUT);
  co_await answered;
  isFetching_ = false;
  // Both or nothing: otherwise new points would stand beside an old table. What was known before
  // stays as it is.
  if (answers->waiting > 0 || !answers->league.IsSuccess() || !answers->hasTable) {
    Log::Error("[Multiplayer] Timeout!");
    co_return;
  }
  const GetLeague::Answer& league = answers->league.answer;
  hasData_ = true;
  told_ = CurrentGame::ServerTime();
  m_elo = league.elo;
  // The server's points lack the reports that still wait. With 1200 from the server and reports of
  // 30 and 25 waiting, the player sees 1255.
  m_score = league.score + PointsUnderWay();
  m_seasonEnd = league.end;
  ended_ = league.ended;
  SeasonLog::OnSeason(league.season);
  m_leaderboard = answers->table.rows;
  // Claimed already: only the server did not hear of it.
  if (ended_ && LastSeasonTaken() >= ended_->season) ForgetEndedSeason();
  Log::Info("[Multiplayer] Has Shard: {0}, Season Ended: {1}", !m_leaderboard.empty(), SeasonHasEnded());
  if (HasToGreet()) {
    // Noted first, so one sign-in is greeted once. It has to follow the new m_elo above, from
    // which the welcome reckons the changed rating.
    greeted_ = CurrentGame::liveData->authenticateUTC;
    PlayerAuthenticated(CurrentGame::liveData->timeAway);
  }
  OnRefresh.Raise();
}

// ---- Matches

void MultiplayerManager::OnOpponentMet(const std::string& opponent) {
  begun_.Add({opponent});
  SendReports();
}

void MultiplayerManager::OnMatchEnded(const MultiplayerEvent& event, MatchResult& result) {
  bool won = result.IsWinner(CurrentGame::UserId());
  // Whatever is not a win counts as a loss here.
  ModifyElo(won ? EloModifierType::Win : EloModifierType::Loss);
  // PostMatchResult adds the points to m_score only further down, so the log gets the sum here.
  // After that call they would be counted twice.
  SeasonLog::OnMatchEnded(result, m_score + result.m_score);
  const MatchSnapshot& match = *result.matchSnapshot;
  ReportMatch report;
  report.defender = match.enemyInfo->id;
  // The same if a game that has ended meanwhile tells it again.
  report.requestId = report.defender + "_" + std::to_string(match.randomSeed);
  auto summary = MatchResultSummary::CreateInstance(result, event.GetName());
  summary.attacker.gameDataUploadId = summary.attacker.playerId;  // revenge finds him there
  report.summary = ToJson(summary);
  report.score = result.m_score;
  PostMatchResult(std::move(report));
}

void MultiplayerManager::PostMatchResult(ReportMatch report) {
  Log::Info("<color=green>Multiplayer Score: {0}</color>", report.score);
  m_score += report.score;
  // The table does not know the new points yet; this makes the timer fetch again once the pause of
  // IsOutdated is over.
  hasData_ = false;
  reports_.Add(std::move(report));
  SendReports();
}

// The server refuses for good to count a match of whose beginning it does not know.
void MultiplayerManager::SendReports() {
  // The beginnings go first, and an answer to one calls this method again. Reports are held back
  // while a beginning still waits.
  begun_.Send(*this, [this](const BeginMatch&, const BeginMatch::Answer&) { SendReports(); });
  if (!begun_.Waiting().empty()) return;
  reports_.Send(*this, [this](const ReportMatch&, const ReportMatch::Answer& answer) {
    // The server's total replaces the one kept here, so reports still on their way are added anew.
    m_score = answer.score + PointsUnderWay();
    if (UserInfo* user = CurrentGame::User()) user->multiplayerAttackSeasonIndex = user->seasonIndex;
  });
}
int MultiplayerManager::PointsUnderWay() const {
  int points = 0;
  for (const ReportMatch& report : reports_.Waiting()) points += report.score;
  return points;
}

// ---- Prizes

const MultiplayerPrize* MultiplayerManager::PrizeFor(int score) const {
  if (score < m_minPointsToWinPrize) return nullptr;
  constexpr int STEPS = 10;  // above the least
  // The best prize is row 0, the least row 10. With the default least of 1000, 1000 points give
  // row 10, 1600 give 10 - 600 / 250 = 8, and 3500 or more give row 0. A table with fewer rows
  // leaves the low steps without a prize.
  size_t index = size_t(std::max(0, STEPS - (score - m_minPointsToWinPrize) / STEP_OF_PRIZES));
  return index < m_rewards.size() ? &m_rewards[index] : nullptr;
}

std::shared_ptr<RewardsRegistry> MultiplayerManager::ClaimPrize() {
  if (!ended_ || !CurrentGame::gameData || LastSeasonTaken() >= ended_->season) return nullptr;
  // Written into the same saved game as the prize, and before it, so a second call returns at the
  // check above. A season without a prize is noted, too.
  CurrentGame::Multiplayer().FindOrMakeMultiplayerEvent(LeagueEvent::Get().GetName())->extraData[PRIZE_SEASON] =
      AnyJson::From(ended_->season);
  const MultiplayerPrize* prize = PrizeFor(ended_->score);
  auto bundle = prize && !prize->IsEmpty() ? prize->AwardPrize() : nullptr;
  ForgetEndedSeason();
  SaveAndUploadSoon("Season Ended");
  return bundle;
}

// The server does so once it has the city that holds what the season has brought.
void MultiplayerManager::ForgetEndedSeason() {
  // Copied, because ended_ is empty by the time the upload is done. If the player is offline then,
  // a later Fetch that brings the same season comes here again.
  int season = ended_->season;
  ended_.reset();
  WhenUploaded({this, [season] {
                  if (QevOnlineManager::IsOnline()) Services::Get().backend.Ask(ForgetSeason{season});
                }});
}

// ---- Rating

float MultiplayerManager::GetEloModifier() const {
  return m_eloConfiguration.UseElo() ? m_eloConfiguration.GetEloModifier(m_elo) : 1;
}

void MultiplayerManager::SetElo(int elo) {
  // Clamped before it is kept and sent, so that both sides get the same number.
  m_elo = m_eloConfiguration.Clamp(elo);
  if (QevOnlineManager::IsOnline())
    Services::Get().backend.Ask(::SetElo{m_elo}, [elo = m_elo](const auto& answer) {
      if (answer.IsSuccess()) Log::Info("<color=green>Elo Successfully Set: {0}</color>", elo);
    });
}

bool MultiplayerManager::HasToGreet() const {
  return CurrentGame::liveData && CurrentGame::liveData->authenticateUTC != greeted_;
}
void MultiplayerManager::PlayerAuthenticated(TimeSpan timeAway) {
  // Shorter absences leave the rating alone; exactly the configured number of days already counts.
  if (timeAway.TotalDays() < m_eloConfiguration.m_timeAwayDays) return;
  Log::Info("<color=orange>Welcome Back! Setting Elo to: -{0}</color>", std::abs(m_eloConfiguration.m_eloForReturn));
  ModifyElo(EloModifierType::WelcomeBack);
}

void MultiplayerManager::OnStorePurchase(const std::string& transaction, bool completed) {
  if (!completed) return;
  Log::Info("<color=orange>Store Purchase: {0}</color> Setting Elo to: -{1}", transaction,
            std::abs(m_eloConfiguration.m_eloForPurchase));
  ModifyElo(EloModifierType::Purchase);
}
