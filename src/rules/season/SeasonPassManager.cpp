/*
 * Runs the season of the current game. Events from fights, forge, training and statues feed the
 * missions; a finished or skipped mission gives points, and the points carry the player through
 * the stages. All progress lies in the game's m_seasonPassData, so another game brings its own.
 * Initialize has to succeed first: until then most questions get an empty answer. When a season
 * ends, GoToNextSeason gives out what is still open and puts fresh data in its place.
 */
#include "rules/season/SeasonPassManager.h"

#include "data/player/CurrentGame.h"
#include "data/player/DeveloperMode.h"
#include "data/player/GameData.h"
#include "data/serialization/CompactSave.h"
#include "data/storage/SaveSoon.h"
#include "engine/base/log.h"
#include "engine/base/numbers.h"
#include "online/QevOnlineManager.h"
#include "rules/city/buildings/Forge.h"
#include "rules/city/levels/TrainingTaskProperty.h"
#include "rules/city/statues/StatueWorkshop.h"
#include "rules/gladiators/FighterManager.h"
#include "rules/gladiators/FighterSurroundings.h"
#include "rules/items/consumables/BoosterManager.h"
#include "rules/items/consumables/ConsumableItemPrefab.h"
#include "rules/looks/FittingRoom.h"
#include "rules/matches/CombatManager.h"
#include "rules/matches/factory/MatchResults.h"
#include "rules/season/SeasonPassMissionKinds.h"

Ref<SeasonPassManager> SeasonPassManager::Instance;
Event<const SeasonPassMission&> SeasonPassManager::MissionCompleted;

DESCRIBE(SeasonPassManager) {
  type.Base<Component>();
  FIELDS(m_requiredUserLevel, m_totalCostOfSkipByLevel, m_debug, m_categoryWeights);
}

namespace {
int TotalScore() {
  const SeasonPassDefinitionSO* season = SeasonPassManager::GetCurrentDefinition();
  return season ? season->GetTotalScore() : 0;
}

// Null both for a slot that does not exist and for one without a mission.
const SeasonPassMission* MissionAt(int slot) {
  auto open = SeasonPassManager::GetActiveMissions();
  return slot >= 0 && slot < int(open.size()) ? open[size_t(slot)] : nullptr;
}
}  // namespace

// Reaches straight into the current game, so IsInitialized must hold, or at least a game be
// loaded, before it is called.
SeasonPassData& SeasonPassManager::Season() { return CurrentGame::gameData->m_seasonPassData; }

void SeasonPassManager::OnCreate() {
  Instance = this;
  CompactSave::totalScoreOf = [](SeasonPassIds id) {
    const SeasonPassDefinitionSO* season = SeasonPassDefinitionSO::Of(id);
    return season ? season->GetTotalScore() : 0;
  };
  ListenToDeeds();
  GameData::OnVipEnds.Add(this, &SeasonPassManager::GiveRewardsOfPatron);
}

// Connects what happens elsewhere with the missions that count it. A kind of mission that is not
// connected here or by itself never moves on.
void SeasonPassManager::ListenToDeeds() {
  FighterManager::Instance().recruits.OnStatueOpened.Add(this, &OpenStatueMission::RegisterOpenStatueMission);
  StatueWorkshop::OnBegun.Add(this, &SculptorCreateStatueMission::SculptureBuilt);
  CombatFeedback::CombatAction.Add(this, &CombatGladiatorActionMission::CombatAction);
  CombatFeedback::GladiatorKilled.Add(this, [](AbstractFighter& dead) { KillGladiatorMission::GladiatorKilled(dead); });
  ConsumableItemPrefab::OnConsumableUsed.Add(
      this, [](ConsumableType type, FighterData&) { UseConsumableMission::ConsumableUsed(type); });
  // Boosters report through an event of their own, and count as consumables from here on.
  BoosterManager::OnBoosterActive.Add(
      this, [](BoosterType) { UseConsumableMission::ConsumableUsed(ConsumableType::BOOSTER); });
  // One forging counts twice: what was paid for missions that use resources, and the levels for
  // those that forge.
  Forge::OnLevelsForged.Add(this, [](int levels, const Forge::Costs& paid) {
    UseResourceMission::ResourceConsumed(paid);
    PlainSeasonMissions::WeaponForged(levels);
  });
  TrainingTaskProperty::OnTrained.Add(this, &PlainSeasonMissions::GladiatorTrained);
  FittingRoom::OnApplied.Add(this, [](const FighterData&) { PlainSeasonMissions::CustomizationApplied(); });
  MatchResults::OnMatchProcessed.Add(this, [](const MatchResult& result) {
    // Defeats and other people's victories count for neither mission below.
    if (!result.IsWinner(CurrentGame::UserId())) return;
    WinBattleMission::RegisterBattleWinMission(result);
    PlainSeasonMissions::FullHealth(result);
  });
}

bool SeasonPassManager::IsOpenToPlayer() {
  return Instance && CurrentGame::gameData && CurrentGame::gameData->GetHqLevel() >= Instance->m_requiredUserLevel;
}
// An empty refusal means open. A clock that is not sure is named before a level that is too low,
// and once the season runs neither is asked again.
Refusal SeasonPassManager::WhyClosed() {
  if (IsInitialized()) return {};
  if (!CurrentGame::IsTimeSure()) return {"INTERNET_CONNECTION_ERROR"};
  if (!IsOpenToPlayer())
    return {"SEASON_PASS_LEVEL_ERROR", {std::to_string(Instance ? Instance->m_requiredUserLevel : 0)}};
  return {};
}
// False while somebody else's game is watched, so nothing here reads or changes that player's
// season.
bool SeasonPassManager::IsInitialized() {
  return Instance && Instance->m_initialized && CurrentGame::gameData && !CurrentGame::isSpectator;
}

bool SeasonPassManager::Initialize() {
  if (WhyClosed()) return false;
  // Must be set before the next line: GetCurrentDefinition finds no season until then, and a
  // running one would be replaced by a new one.
  m_initialized = true;
  if (GetCurrentDefinition())
    missions_.Initialize(Season(), CurrentGame::gameData->GetHqLevel());
  else
    GoToNextSeason(true);
  return true;
}

const SeasonPassDefinitionSO* SeasonPassManager::GetCurrentDefinition() {
  // Also null when the saved id is in no table, which makes Initialize begin the next season.
  return IsInitialized() ? SeasonPassDefinitionSO::Of(Season().m_seasonPassId) : nullptr;
}
DateTime SeasonPassManager::GetEndDateUtc() {
  const SeasonPassDefinitionSO* season = GetCurrentDefinition();
  return season ? Season().m_creationDate + TimeSpan::Days(season->m_durationInDays) : DateTime();
}
// Without a connection or a sure clock a season goes on, whatever the device's time says.
bool SeasonPassManager::HasEnded() {
  return IsInitialized() && QevOnlineManager::IsOnline() && CurrentGame::IsTimeSure() &&
         CurrentGame::ServerTime() >= GetEndDateUtc();
}

bool SeasonPassManager::GoToNextSeason(bool force) {
  if (!IsInitialized() || (!force && !HasEnded())) return false;
  // Who paid before there was a season has the first one's pass.
  bool isPaidAhead = Season().m_purchased && !GetCurrentDefinition();
  // Has to happen while the old season's score and stage are still there.
  if (GetCurrentDefinition()) GiveOpenRewards(GetCurrentStageIndex() + 1);
  // Ids are taken to run from 0 without gaps: with three seasons, 2 is followed by 0.
  int next = int(Season().m_seasonPassId) + 1;
  if (next >= int(SeasonPassDefinitionSO::GetAll().size())) next = 0;
  if (const SeasonPassDefinitionSO* season = SeasonPassDefinitionSO::Of(SeasonPassIds(next))) {
    Season().Override(SeasonPassData(season->m_seasonPassId, season->GetStageCount(), CurrentGame::ServerTime()));
    // Only a purchase made ahead is carried over. One made for the season that ends is spent.
    Season().m_purchased = isPaidAhead;
    missions_.Initialize(Season(), CurrentGame::gameData->GetHqLevel());
    QevOnlineManager::PostSeasonPassScore(0);
  }
  SaveSoon("Next Season");
  return true;
}

void SeasonPassManager::SetCurrentSeasonAsPurchased(bool purchased) {
  if (IsInitialized()) Season().m_purchased = purchased;
}
bool SeasonPassManager::IsCurrentSeasonPurchased() { return IsInitialized() && Season().m_purchased; }
bool SeasonPassManager::UserHasAccessToPremiumContent() {
  return IsInitialized() && (Season().m_purchased || CurrentGame::gameData->GetImVIP());
}

// Points while the season goes on, then only what waits behind the stages that were reached. A patron may have had it.
bool SeasonPassManager::DoesPassBringMore() {
  if (UserHasAccessToPremiumContent()) return false;
  if (!IsOver()) return true;
  // Goes past completed stages whose premium reward was claimed. It stops at the latest behind the
  // last stage, as IsStageCompleted is false there.
  int stage = 0;
  while (IsStageCompleted(stage) && IsRewardClaimed(true, stage)) ++stage;
  return IsStageCompleted(stage);
}

int SeasonPassManager::GetTotalScore() { return IsInitialized() ? Season().m_score : 0; }
float SeasonPassManager::GetTotalProgress() { return IsInitialized() ? Season().m_progress : 0; }
// 0 is a real stage, so -1 stands for none.
int SeasonPassManager::GetCurrentStageIndex() { return IsInitialized() ? Season().m_stage : -1; }
int SeasonPassManager::GetScoreMultiplier(bool forcePremium) {
  if (!IsInitialized()) return 0;
  // With forcePremium the answer is what the points would be with access, whether the player has
  // it or not.
  return forcePremium || UserHasAccessToPremiumContent() ? SCORE_MULTIPLIER : 1;
}

int SeasonPassManager::GetStageScore(int stage) {
  const SeasonPassDefinitionSO* season = GetCurrentDefinition();
  if (!season || stage < 0 || stage >= season->GetStageCount()) return 0;
  int before = season->GetScoreBefore(stage);
  // The part of the total that falls into this stage: with stages of 100 and 150 and a score of
  // 180, the first has 100, the second 80 and later ones 0.
  return std::clamp(Season().m_score - before, 0, season->m_seasonPassStages[size_t(stage)].m_score);
}
float SeasonPassManager::GetStageProgress(int stage) {
  const SeasonPassDefinitionSO* season = GetCurrentDefinition();
  // GetStage logs an error for a stage that does not exist, while GetStageScore quietly gives 0.
  const SeasonPassStage* asked = season ? season->GetStage(stage) : nullptr;
  return asked ? float(GetStageScore(stage)) / float(asked->m_score) : 0;
}
// Stage + 1 takes in the stage's own points: with 100 and 150, the second is complete from 250 on.
bool SeasonPassManager::IsStageCompleted(int stage) {
  const SeasonPassDefinitionSO* season = GetCurrentDefinition();
  return season && stage >= 0 && stage < season->GetStageCount() &&
         Season().m_score >= season->GetScoreBefore(stage + 1);
}

// Nothing is added after the end. One call may pass several stages: with 100, 150 and 200, a score
// of 260 goes from the first straight to the third. The index stops at the last stage, so it stays
// valid when everything is complete.
void SeasonPassManager::AddScore(int points) {
  const SeasonPassDefinitionSO* season = GetCurrentDefinition();
  if (!season || HasEnded()) return;
  Season().IncreaseScore(points, season->GetTotalScore());
  // While ReachAllStages runs, the single stages post nothing; it posts once itself when it is
  // done.
  if (!completingAll) QevOnlineManager::PostSeasonPassScore(Season().m_score);
  while (Season().m_stage < season->GetStageCount() - 1 && IsStageCompleted(Season().m_stage)) ++Season().m_stage;
}
// Adds only what the stage still lacks, and nothing when it is complete.
void SeasonPassManager::CompleteStage(int stage) {
  const SeasonPassDefinitionSO* season = GetCurrentDefinition();
  if (const SeasonPassStage* asked = season ? season->GetStage(stage) : nullptr)
    if (int points = asked->m_score - GetStageScore(stage); points > 0) AddScore(points);
}

bool SeasonPassManager::IsActiveSkipSeason() const {
  return (m_debug && DeveloperMode::IsOn()) || !FighterSurroundings::isFeatureActive ||
         FighterSurroundings::IsAbFeatureActive(CampaignTypes::SeasonPassSkip);
}
// The price falls with the points already earned: 1000 for a season of 500 points costs 600 at a
// score of 200.
int SeasonPassManager::GetSkipSeasonCost() const {
  int total = TotalScore();
  // Keeps the division and the lookup below from an empty season and an empty table.
  // OfferAllStages takes 0 as a refusal.
  if (total == 0 || m_totalCostOfSkipByLevel.empty()) return 0;
  int level = CurrentGame::gameData->GetFightersTweakedMetalevel() / SEASON_PASS_LEVEL_DENOMINATOR;
  // Gladiators stronger than the table foresees pay its last entry.
  int whole = m_totalCostOfSkipByLevel[size_t(std::clamp(level, 0, int(m_totalCostOfSkipByLevel.size()) - 1))];
  return RoundToEven(float(whole) / float(total) * float(total - GetTotalScore()));
}
Offer SeasonPassManager::OfferAllStages() const {
  int price = GetSkipSeasonCost();
  if (!IsActiveSkipSeason() || IsOver() || price == 0) return {.refusal = {"NO_LONGER_AVAILABLE"}};
  return {.cost = {{ResourceTypes::HARD_COIN, price}}};
}
bool SeasonPassManager::CompleteAllStages() {
  return OfferAllStages().Take("All Season Stages", [this] { ReachAllStages(); });
}
// Needs a running season. OfferAllStages makes sure of it, since without one the price is 0.
void SeasonPassManager::ReachAllStages() {
  completingAll = true;
  // From the first stage up, because each adds only the points missing in itself. With 100 and 150
  // and a score of 30, it adds 70 and then 150.
  for (int stage = 0; stage < GetCurrentDefinition()->GetStageCount(); ++stage) CompleteStage(stage);
  completingAll = false;
  QevOnlineManager::PostSeasonPassScore(0);
}

// Empty slots stay in the list as null, so that an index here is also the slot's number. MissionAt
// relies on that.
std::vector<const SeasonPassMission*> SeasonPassManager::GetActiveMissions() {
  std::vector<const SeasonPassMission*> open;
  if (IsInitialized())
    for (auto& slot : Season().m_selectedMissions) open.push_back(slot ? SeasonPassMission::Find(slot->m_id) : nullptr);
  return open;
}

void SeasonPassManager::TryAddScoreToMission(const std::string& missionId, int quantity) {
  if (!IsInitialized() || HasEnded()) return;
  if (GetTotalProgress() >= 1)
    return Log::Warning("[WARNING] Can't add score to mission {0} because the season {1} is completed.", missionId,
                        EnumName(Season().m_seasonPassId));
  for (auto& slot : Season().m_selectedMissions) {
    const SeasonPassMission* mission = slot && slot->m_id == missionId ? SeasonPassMission::Find(missionId) : nullptr;
    // A mission that is already complete takes no more, so its completion is announced only once.
    if (!mission || mission->IsCompleted()) continue;
    slot->m_value += quantity;
    // Asked again, now that the value has risen. Short of the goal, nothing is saved or announced.
    if (!mission->IsCompleted()) return;
    Log::Info("Mission completed: {0}", missionId);
    // The end of a match saves what was done in it.
    if (!CombatManager::Instance) SaveSoon();
    return MissionCompleted.Raise(*mission);
  }
}

// The mission's points, twice as many with the pass. The place is filled anew.
bool SeasonPassManager::TakePoints(int slot) {
  const SeasonPassMission* mission = MissionAt(slot);
  if (!mission) return false;
  // Worked out before the slot receives its next mission.
  int points = mission->GetScore() * GetScoreMultiplier(false);
  missions_.AssignNewRandomMissionToSlot(Season(), slot, CurrentGame::gameData->GetHqLevel());
  AddScore(points);
  return true;
}

// With force, neither the goal nor the end of the season matters, but the slot must still hold a
// mission.
bool SeasonPassManager::CompleteMission(int slot, bool force) {
  const SeasonPassMission* mission = MissionAt(slot);
  if (!mission || (!force && (!mission->IsCompleted() || IsOver()))) return false;
  TakePoints(slot);
  SaveSoon("Season Mission");
  return true;
}

Offer SeasonPassManager::OfferSkip(int slot) const {
  const SeasonPassMission* mission = MissionAt(slot);
  if (!mission || IsOver()) return {.refusal = {"NO_LONGER_AVAILABLE"}};
  int price = mission->GetSkipCost();
  // Without a price the skip is free, unlike the offer for all stages, which is refused at 0.
  return price > 0 ? Offer{.cost = {{ResourceTypes::HARD_COIN, price}}} : Offer();
}
bool SeasonPassManager::SkipMission(int slot) {
  // The offer is made anew at this moment, so one shown earlier does not count once the season is
  // over.
  return OfferSkip(slot).Take("Skip Season Mission", [&] { TakePoints(slot); });
}

// The end of the season counts as one, and so does each completed mission and each stage that can
// be claimed: two missions and one stage in a running season give 3.
int SeasonPassManager::GetSeasonPassNotifications() {
  const SeasonPassDefinitionSO* season = GetCurrentDefinition();
  if (!season) return 0;
  int waiting = IsOver();
  for (const SeasonPassMission* mission : GetActiveMissions()) waiting += mission && mission->IsCompleted();
  for (int stage = 0; stage < season->GetStageCount(); ++stage) waiting += CanClaim(stage);
  return waiting;
}
