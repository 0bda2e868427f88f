/*
 * Leads the player through the present event: what he may do now, what it costs, which stage comes
 * next and what a result changes. GetMode works out the state from the event's dates and the saved
 * LiveEventData, and the offers build on it. Fight takes the offer, joins and starts a stage; the
 * result returns through OnMatchDecided or OnMatchProcessed, and Win moves the run on and keeps
 * the reward until ClaimReward. Live and Chain dereference at once, so they need an event and a
 * chain; a run from Mine proves both.
 */
#include "rules/events/LiveEventRun.h"

#include "core/scenes/QevSceneLoader.h"
#include "core/scenes/SceneSignals.h"
#include "core/texts/VeltrinLocalization.h"
#include "data/matches/MatchResult.h"
#include "data/player/CityRecords.h"
#include "data/player/CurrentGame.h"
#include "data/player/ProgressRecords.h"
#include "data/storage/SaveSoon.h"
#include "engine/base/random.h"
#include "rules/events/LiveEventOnMap.h"
#include "rules/matches/definitions/SinglePlayerEventMatch.h"
#include "rules/matches/factory/EnemyPower.h"

namespace {
SerializableLiveEvent& Live() { return *LiveEventManager::Current(); }
SerializableChainedMatch& Chain() { return *Live().m_chainedMatch; }

// An event without elo leaves the value untouched. Clamping comes after the change, so the stored
// value stays within the event's limits.
void ChangeElo(LiveEventData& run, EloModifierType reason) {
  const EloConfiguration& elo = Live().m_eloConfiguration;
  if (elo.UseElo()) run.currentElo = elo.Clamp(elo.ModifyElo(reason, run.currentElo));
}
}  // namespace

// The record in the saved game may still be that of an earlier event, so its presence is not
// enough: it must carry the present event's id.
LiveEventData* LiveEventRun::Mine() {
  const auto event = LiveEventManager::Current();
  if (!event || !event->m_chainedMatch || !CurrentGame::gameData) return nullptr;
  return CurrentGame::Progress().IsEventAlreadyAdded(event->GetEventDataID())
             ? CurrentGame::Progress().liveEventData.get()
             : nullptr;
}

// The order decides. The dates come first, so after the end even an unclaimed reward reads as
// Finished, and HasRewardToBeClaimed has to be asked separately.
LiveEventRun::Mode LiveEventRun::GetMode() {
  const LiveEventData* run = Mine();
  if (!run || !Live().CanBePreviewed()) return Mode::None;
  if (!Live().HasStarted()) return Mode::Preview;
  if (Live().HasFinished()) return Mode::Finished;
  if (run->isCompleted || run->isClaimed) return run->hasRewardToBeClaimed ? Mode::ClaimReward : Mode::Completed;
  if (!run->joined) return Mode::PreJoin;
  // Fewer than 1 life attempt means that the event counts no lives. With 3 attempts and none left
  // the player must continue; with 0 attempts he is simply in progress.
  if (Live().m_lifeAttempts < 1 || run->livesLeft > 0) return Mode::InProgress;
  return run->hasRewardToBeClaimed ? Mode::NeedToContinueAndClaimReward : Mode::NeedToContinue;
}

bool LiveEventRun::IsOver(const std::string& eventDataId) {
  Mode mode = GetMode();
  // None has to be tested first, since there may be no event for Live to return.
  return mode == Mode::None || mode == Mode::Finished || Live().GetEventDataID() != eventDataId;
}

void LiveEventRun::FixHqLevel() {
  // Level 0 stands for not yet fixed. Once set, the level stays for the whole run, and with it the
  // choice of stages.
  if (LiveEventData* run = Mine(); run && run->playerHqLevelWhenJoined == 0)
    run->SetHqLevelForThisEvent(CurrentGame::City().GetHqLevel());
}

int LiveEventRun::NextStage() {
  const LiveEventData* run = Mine();
  // A negative index from the chain becomes stage 0, as does a missing run.
  return run ? std::max(0, Chain().GetNextStageIndex(run->stageIndex, run->playerHqLevelWhenJoined)) : 0;
}

// stageIndex counts from 0 and names the last stage passed: -1 gives 0 passed, 2 gives 3, and then
// IsEarned(2) is true and IsEarned(3) false.
int LiveEventRun::StagesPassed() { return Mine() ? Mine()->stageIndex + 1 : 0; }
bool LiveEventRun::IsEarned(int stageIndex) { return stageIndex < StagesPassed(); }

DateTime LiveEventRun::NextFights() {
  if (!Mine() || !Live().HasStarted() || Chain().chainedType != ChainedType::SEASON) return {};
  auto* daily = dynamic_cast<SerializableLiveMatchesRandom*>(Live().m_liveMatches.get());
  if (!daily) return Live().EndDateTime;
  constexpr double ONE_MOMENT = 1;  // the last day ends with the event, but for fractions of a second
  DateTime next = CurrentGame::ServerTime() + TimeSpan::Seconds(daily->GetCurrentTimeLeftToResetDailyCombats(Live()));
  // If the event ends at 12:00:00 and the next fights are reckoned for 11:59:59.5, half a second
  // remains and no date is given. A change a day earlier is returned.
  return (Live().EndDateTime - next).TotalSeconds() > ONE_MOMENT ? next : DateTime();
}

Offer LiveEventRun::OfferFight() {
  Offer offer;
  Mode mode = GetMode();
  if (mode != Mode::PreJoin && mode != Mode::InProgress) offer.refusal = {"LIVE_EVENT_CLOSED"};
  // Checked in the other modes too, because a player may stop meeting the requirements after he
  // has joined.
  if (std::string error; mode != Mode::None && !Live().MeetPrivatePreRequiremenets(error))
    offer.refusal = {"LIVE_EVENT_CLOSED"};
  // A price is due on joining alone; later fights of the same run cost nothing.
  if (mode != Mode::PreJoin) return offer;
  const auto& costs = Mine()->playBefore ? Live().m_costForPlay : Live().m_costForFirstPlay;
  if (!costs.empty() && costs.front().quantity > 0) offer.cost = {costs.front()};
  return offer;
}

// An event that lists fewer prices than stages goes on at the last one.
Offer LiveEventRun::OfferLives() {
  Offer offer;
  Mode mode = GetMode();
  if (mode != Mode::NeedToContinue && mode != Mode::NeedToContinueAndClaimReward) {
    offer.refusal = {"LIVE_EVENT_CLOSED"};
    return offer;
  }
  // The number of stages passed picks the price. If the event lists none at all, the offer stays
  // without a cost.
  auto cost = Live().GetCostToContinue(StagesPassed());
  if (!cost && !Live().m_constForContinue.empty()) cost = Live().m_constForContinue.back();
  if (cost) offer.cost.push_back(*cost);
  return offer;
}

namespace {
// Measures the player's fighters as they are at this moment, while the seed comes from the event.
// Join stores the result once, so fighters trained later don't shift the bounds of a run.
GenerationDataForSnapshots MakeBounds(const LiveEventData& run) {
  GenerationDataForSnapshots bounds;
  float easy = 0, hard = 1;
  bounds.minPower = EnemyPower::GetCombatPowerBasedOnUserFighters(true, -1, MatchDifficulties::NORMAL, easy);
  bounds.maxPower = EnemyPower::GetCombatPowerBasedOnUserFighters(true, 1, MatchDifficulties::NORMAL, hard);
  bounds.minLootMetaLevel = EnemyPower::GetCombatLootMetalevelBasedOnUserFighters(easy);
  bounds.maxLootMetaLevel = EnemyPower::GetCombatLootMetalevelBasedOnUserFighters(hard);
  bounds.fixedSeed = Live().GetEventSeed();
  bounds.hqLevel = run.playerHqLevelWhenJoined;
  return bounds;
}
}  // namespace

void LiveEventRun::Join() {
  ProgressRecords& game = CurrentGame::Progress();
  LiveEventData& run = *game.liveEventData;
  if (!run.joined) game.JoinToSinglePlayerEvent(Live().id);
  // Must come before MakeBounds, which copies the level from the run.
  FixHqLevel();
  if (!run.generationDataForSnapshots) run.generationDataForSnapshots = MakeBounds(run);
}

std::shared_ptr<MatchSnapshot> LiveEventRun::LookAhead(int stageIndex) {
  const LiveEventData* run = Mine();
  if (!run) return nullptr;
  SeededDraws apart(0);  // whoever only looks changes nothing
  // Before joining there are no stored bounds, so present ones serve for the look and are not
  // written into the run.
  GenerationDataForSnapshots bounds = run->generationDataForSnapshots.value_or(MakeBounds(*run));
  return Live().GenerateStageMatchSnapshot(stageIndex, &bounds);
}

// Gives one of three answers: a shared plain match when the event has ended or has no record, the
// configured stage when it belongs to the player's run, and null when the run or the stage is not
// found.
BaseMatch* LiveEventRun::StageOf(const MatchSnapshot& match) {
  static SinglePlayerEventMatch ofEndedEvent;
  bool hasEnded = SerializableLiveEvent::GetEndOf(match.liveEventId) <= CurrentGame::ServerTime();
  if (hasEnded || !CurrentGame::Progress().IsEventAlreadyAdded(match.liveEventId)) return &ofEndedEvent;
  // Also guards the loop: Chain may be used only once a run is known.
  if (!RunOf(match)) return nullptr;
  for (auto& made : Chain().configuredBaseMatches)
    if (auto* stage = dynamic_cast<SinglePlayerEventMatch*>(made.get()))
      if (stage->stageIndex == match.stageIndex) return stage;
  return nullptr;
}

bool LiveEventRun::StartStage(int stageIndex) {
  if (!QevSceneLoader::CanLoad()) return false;
  // 1 is the modifier of events without elo. It is written to the stages before the scene is asked
  // for.
  float modifier = Live().m_eloConfiguration.UseElo()
                       ? Live().m_eloConfiguration.GetEloModifier(CurrentGame::Progress().liveEventData->currentElo)
                       : 1;
  for (auto& match : Chain().configuredBaseMatches)
    if (auto* stage = dynamic_cast<SinglePlayerEventMatch*>(match.get())) stage->eloModifier = modifier;
  LiveEventOnMap::MoveCameraToEventNextTimeWeEnterInMap();  // where the player comes back to
  // The fight needs its stage to the end, even if the server sends the event again meanwhile.
  static std::shared_ptr<SerializableChainedMatch> fought;
  // Static, so the chain outlives this call, and it is held until the next stage is started.
  fought = Live().m_chainedMatch;
  SceneSignals::WantsStage(fought, stageIndex);
  return true;
}

bool LiveEventRun::Fight() {
  // The order matters: no offer is taken when no scene can load, and NextStage is asked after
  // Join, when the headquarters level is fixed.
  return QevSceneLoader::CanLoad() && OfferFight().Take("Live Event Fight", [] { Join(); }) && StartStage(NextStage());
}

bool LiveEventRun::ThereIsAnotherStage(int stageIndex) {
  const LiveEventData* run = Mine();
  return run && !Live().HasFinished() && Chain().ThereIsAnotherStage(stageIndex, run->playerHqLevelWhenJoined);
}

bool LiveEventRun::GoOn(int stageIndex) {
  // Goes on from the stage given, not from run->stageIndex, because Win does not move that one at
  // a stage between checkpoints. Fight, in contrast, starts again behind the last stage kept.
  return ThereIsAnotherStage(stageIndex) &&
         StartStage(Chain().GetNextStageIndex(stageIndex, Mine()->playerHqLevelWhenJoined));
}

bool LiveEventRun::RestoreLives() {
  return OfferLives().Take("Live Event Lives", [] {
    // Restores the full number, not one life, and the purchase changes the elo as a win or a loss
    // does.
    Mine()->livesLeft = Live().m_lifeAttempts;
    ChangeElo(*Mine(), EloModifierType::Purchase);
  });
}

bool LiveEventRun::HasRewardToBeClaimed() {
  const auto& run = CurrentGame::Progress().liveEventData;
  // Asks the record itself and not the present event, so a reward can still be claimed when its
  // event is over or gone.
  return run && run->hasRewardToBeClaimed && run->eventReward;
}

LiveEventRun::Bundle LiveEventRun::ClaimReward() {
  if (!HasRewardToBeClaimed()) return nullptr;
  LiveEventData& run = *CurrentGame::Progress().liveEventData;
  // Loaded and stored before the record lets go of it, since eventReward is cleared below.
  auto bundle = std::make_shared<RewardsRegistry>(RewardsRegistry::LoadRegistry(*run.eventReward));
  bundle->StoreInPendingRewards(true);
  run.hasRewardToBeClaimed = false;
  run.eventReward = nullptr;
  // The run begins anew only if it belongs to the present event, may be replayed and still has
  // time; otherwise it is closed for good.
  if (Mine() && Live().m_canBeReplayed && !Live().HasFinished())
    run.RestartEvent(Live().m_lifeAttempts);
  else
    run.isClaimed = true;
  SaveSoon("Live Event Reward");
  return bundle;
}

// What the stages give that are passed with it is kept, whatever happens next.
void LiveEventRun::Win(LiveEventData& run, const MatchSnapshot& match) {
  const SerializableChainedMatch::Stage* stage = Live().GetStage(match.stageIndex);
  bool isLast = match.stageIndex >= Chain().GetStagesCount() - 1;
  // Only a checkpoint or the last stage secures progress, and a stage already passed gives nothing
  // twice.
  if (!stage || (!stage->isCheckpoint && !isLast) || match.stageIndex <= run.stageIndex) return;
  const LiveEventManager& manager = *LiveEventManager::Instance;
  std::vector<LiveEventManager::Recipe> recipes;
  // Makes up for the stages since the last one kept: from stageIndex 1, a win at checkpoint 4
  // collects the special rewards of 2, 3 and 4.
  for (int i = run.stageIndex + 1; i <= match.stageIndex; ++i)
    if (Live().GetStage(i)->hasSpecialReward)
      recipes.push_back(manager.FixRewardForHeroTokens(Live().GetStage(i)->specialReward));
  run.stageIndex = match.stageIndex;
  if (Bundle more = manager.GetRewardsEventFromRewardsInfo(recipes)) {
    // A reward still unclaimed is merged in, because the new registry takes its place.
    if (run.eventReward) more->Merge(RewardsRegistry::LoadRegistry(*run.eventReward));
    more->msg = VeltrinLocalization::Get(Live().m_titleKey);  // who never comes for it finds it among the gifts
    CurrentGame::Progress().MarkSpecialRewardToBeClaimed(std::make_shared<SaveableRegistry>(more->Save()));
  }
  // Works only after stageIndex has been moved, as IsLiveEventComplete reads it from the record.
  if (LiveEventManager::IsLiveEventComplete()) CurrentGame::Progress().CompleteEvent(run.eventId);
}

LiveEventData* LiveEventRun::RunOf(const MatchSnapshot& match) {
  LiveEventData* run = Mine();
  // A result from another event, or from one the player has not joined, finds no run and changes
  // nothing.
  return run && run->joined && run->eventId == match.liveEventId ? run : nullptr;
}

void LiveEventRun::Count(LiveEventData& run, const MatchResult& result) {
  bool won = result.IsWinner(CurrentGame::UserId());
  ChangeElo(run, won ? EloModifierType::Win : EloModifierType::Loss);
  if (won)
    Win(run, *result.matchSnapshot);
  else if (Live().m_lifeAttempts > 0)
    run.livesLeft = std::max(0, run.livesLeft - 1);
}

namespace {
constexpr const char* LAST_DECIDED = "LastDecided";
}  // namespace

// When the result is written down, the event may be over, or the same stage another day's.
void LiveEventRun::OnMatchDecided(const MatchResult& result) {
  LiveEventData* run = RunOf(*result.matchSnapshot);
  if (!run) return;
  Count(*run, result);
  // The match's date marks it as counted, for OnMatchProcessed to compare.
  run->RegisterExtraData(LAST_DECIDED, result.matchSnapshot->date.ToIso());
}

void LiveEventRun::OnMatchProcessed(const MatchResult& result) {
  LiveEventData* run = RunOf(*result.matchSnapshot);
  // Counts only what OnMatchDecided has not: the same date means that the elo, lives and stage
  // have already been changed by this match.
  if (run && run->GetExtraData(LAST_DECIDED) != result.matchSnapshot->date.ToIso()) Count(*run, result);
}
