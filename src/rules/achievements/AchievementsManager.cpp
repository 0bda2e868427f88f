/*
 * Keeps the counters of the achievement table and the rewards that wait for a claim. OnCreate ties
 * the feeders to the game's events, and Initialize, which needs a loaded game, adds missing
 * entries, credits earlier deeds and fills the mission slots. What the feeders count ends in
 * SetValue, which decides whether counting is allowed, notes the waiting level, locks missions and
 * tells the listeners. ApplyReward then pays one level per call and lifts the lock, so that a
 * mission can go on.
 */
#include "rules/achievements/AchievementsManager.h"

#include <numeric>
#include <set>

#include "data/matches/MatchResult.h"
#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "data/resources/QevResourcesManager.h"
#include "data/storage/SaveSoon.h"
#include "engine/base/log.h"
#include "engine/base/random.h"
#include "rules/achievements/AchievementFeeders.h"
#include "rules/city/CityTotals.h"
#include "rules/city/buildings/Forge.h"
#include "rules/city/gladiators/CityGladiators.h"
#include "rules/city/levels/HealingTaskProperty.h"
#include "rules/city/levels/TrainingTaskProperty.h"
#include "rules/fight/AbstractFighter.h"
#include "rules/gladiators/FighterManager.h"
#include "rules/items/consumables/ConsumableItemPrefab.h"
#include "rules/looks/FittingRoom.h"
#include "rules/matches/CombatManager.h"
#include "rules/matches/definitions/CampaignMatch.h"
#include "rules/matches/factory/MatchResults.h"
#include "rules/rewards/RewardsManager.h"

Ref<AchievementsManager> AchievementsManager::Instance;
Event<const AchievementMission&> AchievementsManager::AchievementUnlockedEvent;

DESCRIBE(AchievementsManager) {
  type.Base<Component>();
  FIELDS(achievements);
}

namespace {
// The end of a match saves what was counted in it.
void SaveAchievements() {
  if (!CombatManager::Instance) SaveSoon();
}
}  // namespace

void AchievementsManager::OnCreate() {
  Instance = this;
  AchievementUnlockedEvent.Add(this, &AchievementsManager::OnUnlocked);
  CombatManager::OnCombatStarted.Add(this, [this](CombatManager& combat) {
    // Later rounds belong to the same match, so the list of unlocked ones and the missions'
    // progress carry on through them.
    if (combat.Arena.RoundIndex == 0) InitializeOnPlayStart();
  });
  AbstractFighter::OnKilled.Add(this, [](AbstractFighter& killed) {
    // A replay shows deaths that were counted when the fight took place.
    bool isReplay = CombatManager::Instance && CombatManager::Instance->IsReplayAvailable();
    if (killed.Data && !killed.IsPlayer() && !isReplay) AchievementCombats::AddEnemyDead(*killed.Data);
  });
  MatchResults::OnMatchProcessed.Add(this, [](const MatchResult& result) {
    if (!result.IsWinner(CurrentGame::UserId())) return;
    AchievementCombats::AddMatchSnapshootWhenWin(result);
    AchievementCampaingMission::CountStars();
  });
  ConsumableItemPrefab::OnConsumableUsed.Add(
      this, [](ConsumableType type, FighterData&) { AchievementConsumables::AddConsumable(type); });
  CityGladiators::OnGladiatorJoined.Add(
      this, [](const FighterData& fighter) { AchievementGladiatorsLevel::OnGladiatorHired(fighter); });
  CityTotals::OnLevelUp.Add(this, [](int level) { SetCityLevel(level); });
  HealingTaskProperty::OnHealed.Add(this, [] { IncreaseValue("INFIRMARY_ACHIEVEMENT", 1); });
  TrainingTaskProperty::OnTrained.Add(this, [] { IncreaseValue("TRAINIG_ACHIEVEMENT", 1); });
  FittingRoom::OnApplied.Add(this, [](const FighterData&) { IncreaseValue("CUSTOMIZATION_ACHIEVEMENT", 1); });
  Forge::OnLevelsForged.Add(this,
                            [](int levels, const Forge::Costs&) { IncreaseValue("FORGE_ACHIEVEMENT", float(levels)); });
}

void AchievementsManager::Initialize() {
  if (!CurrentGame::gameData) return;
  if (QevResourcesManager* resources = QevResourcesManager::Instance)
    resources->OnResourceGained.Add(this, &AchievementsManager::HandleOnResourceGained);
  FighterManager::Instance().levels.OnGladiatorLevelUp.Add(this, &AchievementsManager::HandleOnLevelUp);
  GameData& game = *CurrentGame::gameData;
  // Has to be asked before the next line, which gives every achievement an entry.
  bool isFirstTime = game.achievementsData.achievements.empty();
  // The lookup alone creates a missing entry with defaults and leaves the others as they are, so
  // later additions to the table get theirs here.
  for (const AchievementMission& mission : GetAll()) game.achievementsData.achievements[mission.achievementUniqueId];
  // A game without gladiators has nothing to credit yet.
  if (isFirstTime && !game.fighters.empty()) AchievementsRetroactivity::CheckRetroAchievements();
  AchievementCampaingMission::CountStars();
  AssignFirstMissions();
}

void AchievementsManager::OnUnlocked(const AchievementMission& mission) {
  // One achievement can pass several levels in a match but is listed once. The pointers lead into
  // the vector of GetAll and hold only while that isn't resized.
  if (std::find(latest_.begin(), latest_.end(), &mission) == latest_.end()) latest_.push_back(&mission);
}

void AchievementsManager::AssignFirstMissions() {
  auto& slots = CurrentGame::gameData->achievementsData.assignedAchievements;
  // Saved slots stay when their number fits; any other number deals all of them out again.
  if (achievements <= 0 || (slots && int(slots->size()) == achievements)) return;
  // The list needs its full size first, because AssignMission turns down a slot beyond its end.
  slots.emplace(size_t(achievements));
  for (int slot = 0; slot < achievements; ++slot) GetNewAssignedAchievement(GlobalDifficulty::BASIC, slot);
}

void AchievementsManager::AssignMission(const AchievementMission& mission, int slot) {
  auto& saved = CurrentGame::gameData->achievementsData;
  if (!saved.assignedAchievements || slot < 0 || slot >= int(saved.assignedAchievements->size())) return;
  (*saved.assignedAchievements)[size_t(slot)] = mission.achievementUniqueId;
  // GetNewAssignedAchievement goes by this number, so raising it at once steers the next slot to
  // another mission if there is one as rarely used.
  ++saved.achievements[mission.achievementUniqueId].timesAssigned;
}

const AchievementMission* AchievementsManager::GetAssignedAchievements(int slot) const {
  const auto& slots = CurrentGame::gameData->achievementsData.assignedAchievements;
  if (slots && slot >= 0 && slot < int(slots->size())) return Get((*slots)[size_t(slot)]);
  Log::Error("[ERROR] _index must be < than: {0} to get that mission", achievements);
  return nullptr;
}

const AchievementMission* AchievementsManager::GetNewAssignedAchievement(GlobalDifficulty highest, int slot) {
  auto& saved = CurrentGame::gameData->achievementsData;
  std::vector<const AchievementMission*> fitting;
  for (const AchievementMission& mission : GetAll())
    if (!mission.isAchievement && mission.category <= highest && mission.IsEnabled()) fitting.push_back(&mission);
  auto times = [&](const AchievementMission* mission) {
    return saved.achievements[mission->achievementUniqueId].timesAssigned;
  };
  // Leaves those with the fewest assignments: of 2, 1 and 1 the last two stay, and chance decides
  // between them. The minimum is worked out with the capture, before anything is removed.
  std::erase_if(fitting,
                [&, least = std::accumulate(fitting.begin(), fitting.end(), INT32_MAX, [&](int n, auto* mission) {
                      return std::min(n, times(mission));
                    })](auto* mission) { return times(mission) > least; });
  // The slot then keeps what it had.
  if (fitting.empty()) return nullptr;
  const AchievementMission* chosen = Random::General().Pick(fitting);
  AssignMission(*chosen, slot);
  return chosen;
}

void AchievementsManager::InitializeOnPlayStart() {
  latest_.clear();
  if (!CurrentGame::gameData || !CurrentGame::gameData->achievementsData.assignedAchievements) return;
  auto& saved = CurrentGame::gameData->achievementsData;
  for (const std::string& id : *saved.assignedAchievements) {
    const AchievementMission* mission = Get(id);
    // A locked mission is left alone, as its counter marks the level whose reward is still to be
    // claimed.
    if (!mission || mission->persistent || mission->IsCompleted() || mission->IsLocked()) continue;
    int level = mission->GetCurrentDifficulty();
    // Takes back the progress within the level but not the levels before. At level 2 with targets
    // 5, 12 and 20 the counter returns to 12 if accumulable, else to 17. GetAccumulatedQuantity
    // gives 0 for accumulable ones, which would lose their levels.
    saved.achievements[id].currentValue = mission->accumulable ? (level > 0 ? mission->GetTargetQuantity(level - 1) : 0)
                                                               : mission->GetAccumulatedQuantity(level);
  }
}

void AchievementsManager::HandleOnResourceGained(ResourceTypes type, int amount) {
  AchievementResources::AddResource(type, amount);
}
void AchievementsManager::HandleOnLevelUp(FighterData& fighter) {
  AchievementGladiatorsLevel::OnGladiatorLevelUp(fighter);
}

std::vector<AchievementMission>& AchievementsManager::GetAll() {
  // Read once, at the first call, and shared from then on.
  static auto all = [] {
    auto read = Assets::LoadTable<AchievementMission>("Balance/Achievements");
    std::erase_if(read, [](const AchievementMission& mission) {
      size_t levels = mission.targetQuantities.size();
      // Other code relies on this: levels index all three lists alike, clamping needs at least one
      // level, and a first target of 0 would be reached before anything was counted.
      bool isWhole = levels > 0 && mission.rewards.size() == levels &&
                     mission.retrocompatibilityRewards.size() == levels && mission.targetQuantities[0] > 0;
      if (!isWhole) Log::Error("The achievement {0} lacks targets or rewards", mission.achievementUniqueId);
      return !isWhole;
    });
    return read;
  }();
  return all;
}

const AchievementMission* AchievementsManager::Get(const std::string& id) {
  for (const AchievementMission& mission : GetAll())
    if (mission.achievementUniqueId == id) return &mission;
  return nullptr;
}

std::vector<const AchievementMission*> AchievementsManager::GetListByCategory(GlobalDifficulty category) {
  // The empty path lets those through that belong to no road.
  std::set<std::string> paths = {""};
  for (const CampaignMatch* match : CampaignMatch::All()) paths.insert(match->pathId);
  std::vector<const AchievementMission*> list;
  for (const AchievementMission& mission : GetAll())
    if (mission.category <= category && paths.contains(mission.path)) list.push_back(&mission);
  return list;
}

int AchievementsManager::ChekforPendingToClaimAchievements() {
  if (!CurrentGame::gameData || CurrentGame::gameData->achievementsData.pendingRewards.empty()) return 0;
  auto shown = GetListByCategory(GlobalDifficulty::BASIC);
  // Counts achievements, not levels: one with three rewards waiting adds one.
  return int(
      std::count_if(shown.begin(), shown.end(), [](auto* mission) { return mission->GetLastPendingReward() >= 0; }));
}

bool AchievementsManager::IncreaseValue(const std::string& id, float valueToAdd) {
  const AchievementMission* mission = Get(id);
  // Amounts of zero or less are turned down, so a counter can't fall this way. The sum starts from
  // the raw counter, not from the progress within the level.
  if (!mission || valueToAdd <= 0 || !SetValue(id, mission->GetAccumulatedQuantity() + valueToAdd)) return false;
  if (mission->IsCompleted()) AchievementUnlockedEvent.Raise(*mission);  // once for the last level, and once for all
  return true;
}

bool AchievementsManager::SetValue(const std::string& id, float totalValue) {
  const AchievementMission* mission = Get(id);
  if (!isOn_ || !mission || !CurrentGame::gameData || CurrentGame::isSpectator) return false;
  // Once all levels are reached the counter stands still, so the last level can't be announced or
  // paid again.
  if (mission->IsCompleted() || !mission->IsEnabled() || mission->IsLocked()) return false;
  AchievementsDataModel& saved = CurrentGame::gameData->achievementsData;
  // Read before the counter changes; afterwards it could already name the next level, and the one
  // just reached would go unnoticed.
  int level = mission->GetCurrentDifficulty();
  saved.achievements[id].currentValue = std::max(0.0f, totalValue);
  bool isReached = mission->IsCompleted(level);
  // Claims walk through the levels that are passed at once.
  if (isReached && !saved.pendingRewards.contains(id)) saved.pendingRewards[id] = level;
  if (isReached && !mission->isAchievement) {
    saved.achievements[id].lockedLevel = level;
    // Drops what was counted beyond the target: a level that begins at 5 and asks for 12 stops at
    // 17, even if the total was 30. The next level then starts from nothing.
    saved.achievements[id].currentValue = mission->GetAccumulatedQuantity(level) + mission->GetTargetQuantity(level);
  }
  SaveAchievements();
  if (isReached) AchievementUnlockedEvent.Raise(*mission);
  return true;
}

void AchievementsManager::SetCityLevel(int level) {
  // All four get the same value, and their own targets tell them apart. City level 0 is set as 1.
  for (int i = 1; i <= 4; ++i) SetValue("CITY_LEVEL_ACHIEVEMENT_" + std::to_string(i), float(level + 1));
}

bool AchievementsManager::ApplyReward(const AchievementMission& mission, Object* source) {
  int level = mission.GetLastPendingReward();
  if (level < 0) return false;
  auto& pending = CurrentGame::gameData->achievementsData.pendingRewards;
  // The number of levels reached. GetCurrentDifficulty stops at the last level, so a finished
  // achievement needs one more: three levels give 2 + 1.
  int reached = mission.GetCurrentDifficulty() + mission.IsCompleted();
  // With three levels reached and 0 waiting, the claims pay 0, 1 and 2 in turn; at the last one 3
  // - 2 is 1 and the entry goes.
  if (reached - level > 1)
    pending[mission.achievementUniqueId] = level + 1;
  else
    pending.erase(mission.achievementUniqueId);
  // SetValue refuses to count for a mission until this is lifted.
  CurrentGame::gameData->achievementsData.achievements[mission.achievementUniqueId].lockedLevel = -1;
  // What has no room waits among the pending rewards.
  RewardsRegistry reward;
  // Uses the level read at the top, since the pending entry has moved on by now.
  reward.RegisterReward(mission.GetRewardAt(level));
  RewardsManager::Claim(reward, "Achievement_" + mission.titleKey, true, source);
  return true;
}
