/*
 * Keeps the player's picture of the clan war and sends what he does in it. Requests about the war
 * go through Send, and a successful answer goes to Hear, which replaces the data, refreshes graph
 * and scores and then raises the events. Between answers OnFrame counts the scores on, moves the
 * state by the clock and asks again. The WhyNot methods refuse before anything is sent, with an
 * empty text for yes. Results of fights go through a queue of their own, whose answers also end in
 * Hear. The saved game holds the end of the wars already told or paid, which decides what is new.
 */
#include "rules/clan_wars/ClanWarsManager.h"

#include "core/scenes/SceneSignals.h"
#include "data/player/ClanRecords.h"
#include "data/player/CurrentGame.h"
#include "data/resources/QevResourcesManager.h"
#include "data/storage/SaveSoon.h"
#include "engine/base/log.h"
#include "online/PfInventory.h"
#include "online/PlayFabCore.h"
#include "online/QevOnlineManager.h"
#include "online/RemoteConfiguration.h"
#include "rules/clan_wars/ClanWarEnemyMatchmaking.h"
#include "rules/clan_wars/ClanWarMultiplayerEvent.h"
#include "rules/clans/Clan.h"
#include "rules/clans/ClanChat.h"
#include "services/Backend.h"
#include "services/Services.h"

DESCRIBE(ClanWarsManager) { type.Base<Component>(); }

Ref<ClanWarsManager> ClanWarsManager::Instance;
Event<ClanWarState, ClanWarState> ClanWarsManager::OnStateChange;
Event<> ClanWarsManager::OnInitializationFinished;
Event<> ClanWarsManager::OnRefresh;
Event<ClanWarsCapturePoint&> ClanWarsManager::OnCapturePointChanged;

namespace {
constexpr float SECONDS_OF_A_MINUTE = 60, SECONDS_OF_AN_HOUR = 3600;

const ClanWarsRemoteProperties& Numbers() { return ClanWarsRemoteProperties::Get(); }

// Of wars that the player has been told about the saved game keeps no more than their end.
int64_t EndOf(const std::shared_ptr<ClanWarsData>& known) {
  return known && known->serverDetails ? known->serverDetails->timeLeftInTicks : 0;
}
std::shared_ptr<ClanWarsData> ToKnown(ClanWarState state, int64_t end) {
  auto known = std::make_shared<ClanWarsData>();
  known->clanWarState = state;
  known->serverDetails.emplace().timeLeftInTicks = end;
  return known;
}
int64_t EndOfKnownWar() { return CurrentGame::gameData ? EndOf(CurrentGame::Clan().previousClanWarsData) : 0; }

// Negative once the moment has passed, which the countdown of the preview relies on.
float SecondsUntil(int64_t ticks) {
  return float((DateTime(ticks, DateKind::Utc) - CurrentGame::ServerTime()).TotalSeconds());
}

// The number is the kind that MaxReward takes. A caller has to sort out -1 first, since MaxReward
// answers everything but 0 and 1 with the third maximum.
int TokenOf(ResourceTypes type) {
  return type == ResourceTypes::TOKEN_MULTIPLAYER_WOOD     ? 0
         : type == ResourceTypes::TOKEN_MULTIPLAYER_SILVER ? 1
         : type == ResourceTypes::TOKEN_MULTIPLAYER_GOLD   ? 2
                                                           : -1;
}

bool IsFirstTeamMine(const ClanWarDetails& war) {
  // The first in the list is the team towards which scores above 0 count. Without a list of teams
  // the player's clan passes for the second.
  return war.extraData && !war.extraData->teams.empty() && Clan::IsCurrent(war.extraData->teams.front().teamId);
}

std::shared_ptr<ClanWarsData> ToData(const ClanWarDetails& war, ClanWarState state) {
  auto data = std::make_shared<ClanWarsData>();
  data->SetClanWarsDetails(war);
  data->winningXp = war.extraData ? war.extraData->yourXP : 0;
  data->winningFame = war.extraData ? war.extraData->yourFame : 0;
  data->clanWarState = state;
  return data;
}
}  // namespace

void ClanWarsManager::OnCreate() {
  // A second manager subscribes to nothing, so no event is handled twice.
  if (Instance) return;
  Instance = this;
  Clan::OnChanged.Add(this, [this] {
    std::string clan = Clan::HasClan() ? Clan::Current()->teamId : "";
    // OnChanged may tell of other changes in the clan too; only another team id gets past here.
    // The new id is stored in the same step, before Hear and Initialize run, because Send compares
    // its answers with it.
    if (clan == std::exchange(clan_, clan)) return;
    Hear({});  // nothing of another clan's war stays
    Initialize();
  });
  SceneSignals::SceneInitialized.Add(this, [this](const UserInfo&) { Initialize(); });
  RemoteConfiguration::OnTaken.Add(this, &ClanWarsRemoteProperties::Take);
  ClanWarMultiplayerEvent::OnFought.Add(this, &ClanWarsManager::PostAttackResult);
  // The test is a range, so it depends on the order of the message subtypes. Clearing the time of
  // the last look makes OnFrame ask in its next run, if the clan and the connection allow it.
  ClanChat::OnNewMessage.Add(this, [this](const ClanMessage& message) {
    if (message.messageSubType >= ClanMessageSubType::ClanWarSearching &&
        message.messageSubType <= ClanMessageSubType::Order)
      lastLook_ = {};  // one look for all that came at once
  });
}

// Without the online core wars count as available.
bool ClanWarsManager::IsAvailable() { return !PlayFabCore::Instance || PlayFabCore::Instance->clanWarsActive; }

void ClanWarsManager::Initialize() {
  if (!IsAvailable()) return;
  if (isInitializing_) return Log::Warning("[ClanWarsManager] Initialization already in progress");
  if (CurrentGame::isSpectator) return;
  isInitializing_.Begin();
  // A failed look ends the initialization as well, so whoever waits for the event isn't left
  // hanging. It tells that the attempt is over, not that there is data.
  GetClanWarsDetails({this, [this](bool, const std::string&) {
                        isInitializing_.End();
                        initialized_ = true;
                        OnInitializationFinished.Raise();
                      }});
}

// The clan at the time of asking is kept with the request: an answer that arrives after a change
// of clan isn't heard, though the caller still gets his reply. Hear runs before the reply, so the
// caller already finds the new state.
template <class Request>
void ClanWarsManager::Send(const Request& request, Done answer) {
  Services::Get().backend.Ask(request, {this, [this, answer, clan = clan_](const BackendResult<ClanWarAnswer>& result) {
                                          if (result.IsSuccess() && clan == clan_) Hear(result.answer);
                                          answer(result.IsSuccess(), HearRefusal(result.error));
                                        }});
}

std::string ClanWarsManager::HearRefusal(const BackendError& error) {
  std::string why = Clan::HearRefusal(error);  // whoever has no clan any more hears of that first
  if (error.code == BackendErrorCode::FunctionFailed) GetClanWarsDetails();
  return why;
}

void ClanWarsManager::GetClanWarsDetails(Done answer) {
  // Set when asking, not when the answer comes; otherwise OnFrame would ask again in each frame
  // until then.
  lastLook_ = CurrentGame::ServerTime();
  // Fights still in the queue go out ahead of the question, and each look gives them another
  // chance.
  SendResults();
  Send(GetClanWar{}, std::move(answer));
}

// ---- How things stand

// Those that the saved game has already. The server may not have heard of it the first time.
void ClanWarsManager::ForgetClaimedPrizes() {
  // Whatever was bought up to the end noted in the saved game has been paid. With a noted end of
  // 500, a prize of 480 goes and one of 510 stays to be claimed.
  std::erase_if(told_.prizes, [this, claimed = EndOfKnownWar()](const InventoryItem& prize) {
    if (prize.PurchaseDate.ticks > claimed) return false;
    ConsumeWhenUploaded(prize);
    return true;
  });
}

void ClanWarsManager::ConsumeWhenUploaded(const InventoryItem& prize) {
  // Later answers may list the same prize while its upload is pending. The set of ids keeps that
  // from starting a second wait.
  if (!leaving_.insert(prize.ItemInstanceId).second) return;
  // The prize is consumed only after the saved game with its reward is uploaded. The other way
  // round, a saved game lost in between would take the reward with it.
  WhenUploaded({this, [this, prize] {
                  leaving_.erase(prize.ItemInstanceId);
                  PfInventory::ConsumeItem(prize, {});
                }});
}

void ClanWarsManager::Hear(const ClanWarAnswer& answer) {
  told_ = answer;
  // Has to come before the events at the end, or listeners would be offered prizes that are
  // already paid.
  ForgetClaimedPrizes();
  clanWarsData_ = answer.war ? ToData(*answer.war, answer.state) : nullptr;
  previousClanWarsData_ = answer.previous ? ToData(*answer.previous, ClanWarState::Ended) : nullptr;
  // Both teams belong to the war that was just replaced, so they are cleared here and taken anew
  // if there is another.
  myTeam_ = enemyTeam_ = nullptr;
  if (clanWarsData_) {
    // The side must be known first: the choice of teams and the whole graph depend on it.
    isTeam1_ = IsFirstTeamMine(*answer.war);
    myTeam_ = clanWarsData_->GetTeamData(isTeam1_);
    enemyTeam_ = clanWarsData_->GetTeamData(!isTeam1_);
    UpdateGraph();
  }
  // Needs the refreshed graph; without a war it sets all to 0.
  UpdateClanWarScore();
  if (state_ != answer.state) {
    if (answer.state == ClanWarState::Ended) Clan::GetMyClan();  // with its new level and fame
    // The exchange is done before the call, so listeners who ask the manager already see the new
    // state and get the old one as an argument.
    OnStateChange.Raise(std::exchange(state_, answer.state), answer.state);
  }
  OnRefresh.Raise();
}

void ClanWarsManager::UpdateGraph() {
  std::vector<int> scores;
  // Initialize overwrites the scores, so the old ones are noted first. Events wait for the second
  // loop, when the whole map is new and listeners can look at neighbours as well.
  for (auto& point : m_graph.clanWarsCapturePoints) scores.push_back(point->Score);
  m_graph.Initialize(*clanWarsData_, isTeam1_);
  for (size_t i = 0; i < scores.size(); ++i) {
    ClanWarsCapturePoint& point = *m_graph.clanWarsCapturePoints[i];
    // A place that changed in something other than its score isn't announced by itself; OnRefresh
    // follows in Hear for that.
    if (point.Score == scores[i]) continue;
    point.ForceRefresh();
    OnCapturePointChanged.Raise(point);
  }
}

void ClanWarsManager::UpdateClanWarScore() {
  MyTeamCapturePoints = EnemyTeamCapturePoints = 0;
  float mine = 0, theirs = 0;
  if (clanWarsData_)
    for (auto& point : m_graph.clanWarsCapturePoints) {
      float score = point->GetScore(SECONDS_OF_A_MINUTE, CurrentGame::ServerTime());
      if (point->Owner == CapturePointOwner::MYTEAM) ++MyTeamCapturePoints, mine += score;
      if (point->Owner == CapturePointOwner::ENEMY) ++EnemyTeamCapturePoints, theirs += score;
    }
  // The war's data has the points counted so far, and the places add what has run up since their
  // last change. With 40 points and one place held for 90 seconds at 2 a minute, 43 are shown.
  // Fractions are cut after the sum, so two places with 0.6 each give 1.
  MyTeamScore = clanWarsData_ ? int(mine + float(clanWarsData_->GetScore(true))) : 0;
  EnemyTeamScore = clanWarsData_ ? int(theirs + float(clanWarsData_->GetScore(false))) : 0;
}

void ClanWarsManager::OnFrame() {
  if (!QevOnlineManager::IsOnline() || !Clan::HasClan() || !IsAvailable()) return;
  secondsToUpdateScore_ -= Step();
  if (IsAtWar() && secondsToUpdateScore_ <= 0) {
    secondsToUpdateScore_ = 1;
    UpdateClanWarScore();
    // The clock moves the state on without waiting for the server, whose answer then confirms or
    // corrects it. If it brings the same state, Hear raises no second change.
    ClanWarState due = TimeLeftInSeconds() <= 0 ? ClanWarState::CalculateWarResults
                       : CheckIfWarIsStarted()  ? ClanWarState::InWar
                                                : ClanWarState::InPreview;
    if (due != state_) {
      OnStateChange.Raise(std::exchange(state_, due), due);
      GetClanWarsDetails();
    }
  }
  // The clock tells, so that whoever comes back to the game sees what has happened.
  constexpr double SOON = 5;
  bool isDueSoon = state_ == ClanWarState::Searching || state_ == ClanWarState::CalculateWarResults;
  double since = (CurrentGame::ServerTime() - lastLook_).TotalSeconds();
  // Five seconds while a search or a result is due, else a minute. A negative span means that the
  // clock was set back, and waiting for it to catch up could take long. The look after a change of
  // state has already renewed the time, so it isn't doubled here.
  if (since < 0 || since >= (isDueSoon ? SOON : double(SECONDS_OF_A_MINUTE))) GetClanWarsDetails();
}

int ClanWarsManager::GetScoresPerSampleTime(bool myTeam) const {
  int sum = 0;
  if (clanWarsData_)
    for (auto& point : m_graph.clanWarsCapturePoints)
      if (point->Owner == (myTeam ? CapturePointOwner::MYTEAM : CapturePointOwner::ENEMY))
        sum += int((myTeam ? point->MyTeamOptions : point->EnemyTeamOptions).multiplier);
  return sum;
}

float ClanWarsManager::TimeLeftInSeconds() const {
  // 0 means that the time is up, -1 that there is no war.
  return clanWarsData_ ? std::max(0.0f, SecondsUntil(clanWarsData_->serverDetails->timeLeftInTicks)) : -1;
}
float ClanWarsManager::TimePreviewLeftInSeconds() const {
  if (!clanWarsData_) return -1;
  // The preview is counted from the start of the war: 20 hours after it, with a preview of 24,
  // 14400 seconds are left. During the fighting the result is below 0.
  return SecondsUntil(clanWarsData_->serverDetails->extraData->warStartedAtInTicks) +
         Numbers().clanWarPreviewDurationInHours * SECONDS_OF_AN_HOUR;
}
// The data is tested first, because the -1 for no war would pass for a preview that is over.
bool ClanWarsManager::CheckIfWarIsStarted() const { return clanWarsData_ && TimePreviewLeftInSeconds() <= 0; }

bool ClanWarsManager::IsSpectator() const {
  // Having no war counts as watching too. Callers that have ruled this out may therefore use the
  // war's details without further tests.
  return !clanWarsData_ || !clanWarsData_->serverDetails || !clanWarsData_->serverDetails->isParticipant;
}

ClanTier ClanWarsManager::GetCurrentClanTier() const {
  return Clan::HasClan() ? GetClanTier(int(Clan::Current()->members.size())) : ClanTier::CANT_PLAY;
}

int ClanWarsManager::GetMaxWinningResources(ResourceTypes type) const {
  int token = TokenOf(type);
  return token < 0 ? 0 : Numbers().MaxReward(token);
}
int ClanWarsManager::GetWinningResources(ResourceTypes type) const {
  return clanWarsData_ ? clanWarsData_->GetWinningResources(type) : 0;
}
int ClanWarsManager::GetTokensOfWin(const QevResourcesCollection& reward) const {
  // What the fight would bring, cut to the room under the maximum: with a maximum of 10 and 8
  // already won, a reward of 5 brings 2. Whoever is at or above it gets 0.
  return std::clamp(GetMaxWinningResources(reward.type) - GetWinningResources(reward.type), 0, reward.quantity);
}
bool ClanWarsManager::HasMostFame() const {
  return clanWarsData_ && clanWarsData_->GetWinningFame() >= Numbers().maxFamePerPlayer;
}
bool ClanWarsManager::HasMostXp() const {
  return clanWarsData_ && clanWarsData_->GetWinningXP() >= Numbers().maxXpPerPlayer;
}

bool ClanWarsManager::HasNewWar() const {
  return !IsSpectator() && CurrentGame::gameData && !CurrentGame::isSpectator &&
         clanWarsData_->serverDetails->timeLeftInTicks > EndOf(CurrentGame::Clan().clanWarsData);
}
void ClanWarsManager::TakeNoteOfWar() {
  if (!HasNewWar()) return;
  // Noting the end makes HasNewWar false until a war with a later end comes.
  CurrentGame::Clan().clanWarsData = ToKnown(state_, clanWarsData_->serverDetails->timeLeftInTicks);
  SaveAndUploadSoon();
}

// ---- Starting

std::string ClanWarsManager::WhyNotStart() const {
  if (!QevOnlineManager::IsOnline()) return "MP_BUTTON_CONNECTION_ERROR";
  if (!Clan::HasClan()) return WarRefusals::NO_CLAN;
  // A war that has ended doesn't block the next; the rest between wars is checked last, by the
  // time that the server has given.
  if (state_ != ClanWarState::None && state_ != ClanWarState::Ended) return WarRefusals::AT_WAR;
  if (!Clan::IsOfficer()) return WarRefusals::NOT_ALLOWED;
  return CurrentGame::ServerTime() < told_.nextWar ? WarRefusals::RESTS : "";
}

void ClanWarsManager::TryToStartClanWars(Done answer) {
  if (std::string error = WhyNotStart(); !error.empty()) return answer(false, error);
  PlayFabCore::SendEvent("ClanWarActivated");
  Send(StartClanWar{}, std::move(answer));
}

std::string ClanWarsManager::WhyNotCancel() const {
  if (!QevOnlineManager::IsOnline()) return "MP_BUTTON_CONNECTION_ERROR";
  // A war can be called off only while an enemy is still sought.
  if (state_ != ClanWarState::Searching) return WarRefusals::AT_WAR;
  return Clan::IsOfficer() ? "" : WarRefusals::NOT_ALLOWED;
}

void ClanWarsManager::CancelClanWars(Done answer) {
  if (std::string error = WhyNotCancel(); !error.empty()) return answer(false, error);
  Send(CancelClanWar{}, std::move(answer));
}

// ---- Fighting

std::string ClanWarsManager::WhyNotAttack(const ClanWarsCapturePoint& point) const {
  if (!QevOnlineManager::IsOnline()) return "MP_BUTTON_CONNECTION_ERROR";
  // Comes before the state, so a member who takes no part hears that instead of a reason that time
  // would cure.
  if (IsSpectator()) return WarRefusals::SPECTATOR;
  if (state_ == ClanWarState::InPreview) return WarRefusals::IN_PREVIEW;
  if (state_ != ClanWarState::InWar) return WarRefusals::NO_WAR;
  std::string error;
  // The place has its own reasons, such as reach, points and waiting time; the fighters are asked
  // about last.
  if (!point.CanCombatWithErrors(error)) return error;
  return ClanWarEnemyMatchmaking::HasFighters() ? "" : "ALL_FIGHTERS_BUSY_ERROR";
}

void ClanWarsManager::StartClanWarMultiplayerMatch(ClanWarsCapturePoint& point, Done answer) {
  if (std::string error = WhyNotAttack(point); !error.empty()) return answer(false, error);
  ClanWarMultiplayerEvent* event = LoadClanWarsMultiplayerEvent();
  // Without a fitting event the reply fails with an empty text, so a caller can't take an empty
  // text alone for success.
  if (!event) return answer(false, "");
  object->GetOrAdd<ClanWarEnemyMatchmaking>().LaunchClanWarMatchmaking(*event, point, std::move(answer));
}

ClanWarMultiplayerEvent* ClanWarsManager::LoadClanWarsMultiplayerEvent() const {
  // Gives null also when the loaded event is of another kind.
  return dynamic_cast<ClanWarMultiplayerEvent*>(MultiplayerEvent::LoadEvent(MULTIPLAYER_EVENT_CLANWARS_NAME));
}

// ---- Orders

const ClanWarDetails::WarOrder* ClanWarsManager::GetUserGivenOrder() const {
  if (!myTeam_) return nullptr;
  std::string me = CurrentGame::UserId();
  for (auto& order : myTeam_->orders)
    if (order.playerId == me) return &order;
  return nullptr;
}

bool ClanWarsManager::HasOrdersInThisCapturePoint(int combatIndex) const {
  return myTeam_ && std::any_of(myTeam_->orders.begin(), myTeam_->orders.end(),
                                [&](auto& order) { return order.targetIndex == combatIndex; });
}

std::string ClanWarsManager::WhyNotOrder(int combatIndex) const {
  if (!QevOnlineManager::IsOnline()) return "MP_BUTTON_CONNECTION_ERROR";
  if (!Clan::IsOfficer()) return WarRefusals::NO_OFFICER;
  if (IsSpectator()) return WarRefusals::SPECTATOR;
  if (!IsAtWar()) return WarRefusals::NO_WAR;
  // The team is used unchecked here; the tests for taking part and for being at war have to stay
  // above. With a maximum of five, the sixth order is refused.
  if (int(myTeam_->orders.size()) >= Numbers().maxNumberOfOrders) return WarRefusals::MOST_ORDERS;
  if (HasOrdersInThisCapturePoint(combatIndex)) return WarRefusals::HAS_ORDERS;
  return CurrentGame::ServerTime() < told_.nextOrder ? WarRefusals::ORDERED_LATELY : "";
}

void ClanWarsManager::GiveOrder(int combatIndex, Done answer) {
  if (std::string error = WhyNotOrder(combatIndex); !error.empty()) return answer(false, error);
  Send(ClanWarsGiveOrder{combatIndex, ClanWarsGiveOrder::ATTACK}, std::move(answer));
}

void ClanWarsManager::CancelOrder(Done answer) {
  // Nothing is tested beforehand, so a refusal comes from the server by way of Send.
  Send(ClanWarsGiveOrder{0, ClanWarsGiveOrder::CANCEL}, std::move(answer));
}

// ---- Results

void ClanWarsManager::PostAttackResult(int arenaIndex, int points) {
  // SendResults sends from the queue, so the fight has to be in it first.
  results_.Add({arenaIndex, points});
  SendResults();
}

void ClanWarsManager::SendResults() {
  results_.Send(*this, [this](const ClanWarsPostAttackResult& fight, const ClanWarsPostAttackResult::Answer& answer) {
    if (ClanWarsCapturePoint* point = m_graph.GetCapturePoint(fight.arenaIndex))
      point->SetupUserLatestScore(answer.Score);
    Hear(answer.now);
  });
}

// ---- Afterwards

ClanWarsManager::Result ClanWarsManager::ResultOf(const ClanWarsData& war) {
  // From the side of the player's clan: 12 against 9 leaves 3, a victory.
  int lead = war.GetScore(true) - war.GetScore(false);
  return lead > 0 ? Result::Victory : lead < 0 ? Result::Defeat : Result::Draw;
}

bool ClanWarsManager::HasFought(const ClanWarsData& war) {
  std::string me = CurrentGame::UserId();
  const auto& all = war.serverDetails->participants;
  // Being listed isn't enough; it takes at least one attack. A war without a list of participants
  // counts as not fought.
  return all && std::any_of(all->begin(), all->end(), [&](auto& who) { return who.id == me && who.AttackCount > 0; });
}

ClanRankEntryPoints ClanWarsManager::GetRewards() const {
  ClanRankEntryPoints sum;
  for (const InventoryItem& prize : told_.prizes) {
    ClanRankEntryPoints won;
    // An unreadable prize adds nothing to the sum but stays in the list, so claiming clears it
    // with the others.
    if (!FromJson(prize.CustomData, won)) continue;  // it brings nothing
    sum.points += won.points;
    sum.reward1 += won.reward1;
    sum.reward2 += won.reward2;
    sum.reward3 += won.reward3;
  }
  return sum;
}

bool ClanWarsManager::HasNewResult() const {
  if (!previousClanWarsData_ || CurrentGame::isSpectator) return false;
  const ClanWarDetails& war = *previousClanWarsData_->serverDetails;
  // The same end that ClaimReward and TakeNoteOfResult write, so a result is new until one of them
  // has run.
  return war.isParticipant && war.timeLeftInTicks > EndOfKnownWar();
}

// With a prize it is told until that is taken.
void ClanWarsManager::TakeNoteOfResult() {
  // Noting the end while a prize waits could make ForgetClaimedPrizes take that prize for paid and
  // drop it.
  if (!HasNewResult() || HasRewards() || !CurrentGame::gameData) return;
  CurrentGame::Clan().previousClanWarsData = ToKnown(ClanWarState::Ended, EndOf(previousClanWarsData_));
  SaveAndUploadSoon();
}

ClanWarRules::Gains ClanWarsManager::GainsOf(const ClanWarsData& war) {
  // The rules count teams from 0, in the order of the war's list.
  return ClanWarRules::GainsOf(*war.serverDetails, IsFirstTeamMine(*war.serverDetails) ? 0 : 1);
}

void ClanWarsManager::ClaimReward() {
  if (!HasRewards() || !CurrentGame::gameData || CurrentGame::isSpectator) return;
  // Summed up first, since the list is emptied of paid prizes further down.
  ClanRankEntryPoints won = GetRewards();
  // The last prize stands for all, so the list has to be in order of purchase. The later of its
  // date and the war's end is noted: a prize of 500 and an end of 450 give 500, which covers both
  // the prizes and the result.
  int64_t end = told_.prizes.back().PurchaseDate.ticks;
  if (previousClanWarsData_) end = std::max(end, previousClanWarsData_->serverDetails->timeLeftInTicks);
  // The mark and the tokens are set before the one save below, so that the saved game has both. A
  // mark without tokens would lose the reward, and tokens without the mark would pay it again.
  CurrentGame::Clan().previousClanWarsData = ToKnown(ClanWarState::Ended, end);
  for (auto [token, amount] : {std::pair{ResourceTypes::TOKEN_MULTIPLAYER_WOOD, won.reward1},
                               {ResourceTypes::TOKEN_MULTIPLAYER_SILVER, won.reward2},
                               {ResourceTypes::TOKEN_MULTIPLAYER_GOLD, won.reward3}})
    QevResourcesManager::Instance->Earn(token, amount);
  SaveSoon("Clan War Reward");
  // Now that the mark is set, the prizes leave the list, and each is consumed once the saved game
  // is uploaded.
  ForgetClaimedPrizes();
  OnRefresh.Raise();
}

void ClanWarsManager::GetMatchHistory(Reply<const std::string&, const std::vector<ClanWarHistory>&> answer) {
  // Goes past Send, because this answer holds old wars and has nothing for Hear to take over.
  Services::Get().backend.Ask(ClanWarsGetMatchHistory{},
                              [answer](const BackendResult<ClanWarsGetMatchHistory::Answer>& result) {
                                answer(Clan::HearRefusal(result.error), result.answer.wars);
                              });
}

std::vector<ClanWarDetails::WarAttackerEntry> ClanWarsManager::GetParticipationDetails(const ClanWarsData& war,
                                                                                       bool myTeam) {
  std::vector<ClanWarDetails::WarAttackerEntry> all;
  if (!war.serverDetails || !war.serverDetails->participants) return all;
  // Index 0 is the first team of the war. If the player's clan is the second, his own side gives 1
  // and the enemy's 0.
  int team = IsFirstTeamMine(*war.serverDetails) == myTeam ? 0 : 1;
  for (const Participant& member : *war.serverDetails->participants)
    if (member.teamIndex == team)
      all.push_back({member.id, member.Name, member.WarPoints, member.AttackCount, 0, myTeam, member.NextAttack});
  // Members with equal points keep the order in which the server lists them.
  std::stable_sort(all.begin(), all.end(), [](auto& a, auto& b) { return a.score > b.score; });
  return all;
}
