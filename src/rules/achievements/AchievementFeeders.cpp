/*
 * Turns what happens in play into ids and amounts for the achievement counters. Most feeders add
 * through Count, while CountStars works out whole totals and sets them. The retroactive check runs
 * the same feeders over what the saved game already holds and then notes how many levels that
 * reached. Ids are spelled out or put together here, and one that the table lacks counts nothing,
 * so odd spellings have to stay as the table has them.
 */
#include "rules/achievements/AchievementFeeders.h"

#include "data/matches/MatchResult.h"
#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "data/resources/QevResourcesManager.h"
#include "engine/base/plain_text.h"
#include "rules/achievements/AchievementsManager.h"
#include "rules/city/CityTotals.h"
#include "rules/events/LiveEventManager.h"
#include "rules/matches/definitions/BaseMatch.h"

namespace {
void Count(const std::string& id, float amount = 1) { AchievementsManager::IncreaseValue(id, amount); }

// As the ids name the classes; none for heroes.
const char* ClassInId(FighterTypes type) {
  switch (type) {
    case FighterTypes::SWORD_SHIELD:
      return "SWORD_AND_SHIELD";
    case FighterTypes::DUAL_WEAPON:
      return "DUAL";
    case FighterTypes::SPEAR:
      return "SPEAR";
    case FighterTypes::TWO_HANDED:
      return "TWO_HANDS";
    // Callers take null as a class that has no counter and skip it.
    default:
      return nullptr;
  }
}
constexpr int LEVEL_STEP = 10, HIGHEST_LEVEL = 50;  // of gladiators, as players count them
std::string OfLevel(int level) { return "GLADIATOR_LEVEL_" + std::to_string(level); }
}  // namespace

void AchievementCampaingMission::CountStars() {
  if (!CurrentGame::gameData) return;
  AchievementsManager::ToggleAchievementsSystem(true);  // a mission that was won counts also in a lesson
  // Keyed by the number in a path's name, so paths of several campaigns with the same number share
  // one sum.
  std::map<int, int> stars;
  for (auto& [campaign, progress] : CurrentGame::gameData->progress.campaignProgress)
    for (auto& [name, path] : progress.pathProgress) {
      size_t blank = name.find(' ');
      int number = 0;
      // Only the text after the first blank is read; a path whose name has no number there is left
      // out.
      if (blank == std::string::npos || !ReadNumber(std::string_view(name).substr(blank + 1), number)) continue;
      for (auto& [mission, result] : path.missionsData) stars[number] += result.stars;
    }
  for (auto [number, count] : stars) {
    // Ids run one ahead of the names: a path that ends in 2 feeds CARAVAN_3.
    std::string id = "CARAVAN_" + std::to_string(number + 1);
    const AchievementMission* mission = AchievementsManager::Get(id);
    // SetValue replaces the counter, so only a higher total is passed on; an equal one would save
    // again for nothing.
    if (mission && float(count) > mission->GetAccumulatedQuantity()) AchievementsManager::SetValue(id, float(count));
  }
}

void AchievementCombats::AddEnemyDead(const FighterData& fighter) {
  if (const char* name = ClassInId(fighter.type)) Count(std::string("KILL_") + name);
}

void AchievementCombats::AddMatchSnapshootWhenWin(const MatchResult& result) {
  const MatchSnapshot& match = *result.matchSnapshot;
  if (match.match && std::string_view(match.match->GetType().name) == "ClanWarMultiplayerEvent")
    Count("CLAN_BATTLES_WIN_ACHIEVEMENT");
  // The win that ended it: the run has been brought up to date before.
  bool isOfEvent = match.IsPartOfLiveEvent() && CurrentGame::gameData->IsEventAlreadyAdded(match.liveEventId);
  if (isOfEvent && LiveEventManager::IsLiveEventComplete()) Count("PARTICIPATE_WEEKEND_EVENT_ACHIEVEMENT");
  if (match.type == MatchTypes::MULTIPLAYER) Count("ARENA_WINS_ACHIEVEMENT");
  if (match.type == MatchTypes::CHALLENGE) AddChallengeAchievement(match.difficulty);
  constexpr int MANY = 3;
  // Grouped first, since the threshold is for each class: four spears and two dual wielders add
  // one to WIN_COMBATS_SPEAR and nothing for the others.
  std::map<FighterTypes, int> enemies;
  for (auto& [id, enemy] : match.GetFightersCollection(false)) ++enemies[enemy->type];
  for (auto [type, count] : enemies)
    if (const char* name = ClassInId(type); name && count >= MANY) Count(std::string("WIN_COMBATS_") + name);
}

void AchievementCombats::AddChallengeAchievement(MatchDifficulties difficulty) {
  if (difficulty == MatchDifficulties::NORMAL) Count("ORANGE_CHALLEGE_ACHIEVEMENT");
  if (difficulty == MatchDifficulties::HARD) Count("RED_CHALLEGE_ACHIEVEMENT");
  if (difficulty == MatchDifficulties::EPIC) Count("PURPLE_CHALLEGE_ACHIEVEMENT");
}

void AchievementConsumables::AddConsumable(ConsumableType type) {
  if (type == ConsumableType::TRAINING) Count("CONSUMABLES_TRAINING_ACHIEVEMENT");
  if (type == ConsumableType::HEALING) Count("CONSUMABLES_HEALTH_ACHIEVEMENT");
}

void AchievementGladiatorsLevel::OnGladiatorHired(const FighterData& fighter) {
  if (fighter.type == FighterTypes::HERO) return Count("UNLOCK_HEROES_ACHIEVEMENT");
  // Whoever joins at level 27 has passed 10 and 20 without a level-up here, so both are counted
  // now; 30 is left to OnGladiatorLevelUp.
  for (int level = LEVEL_STEP; level <= std::min(HIGHEST_LEVEL, fighter.GetMetaLevel(true)); level += LEVEL_STEP)
    Count(OfLevel(level));
}
void AchievementGladiatorsLevel::OnGladiatorLevelUp(const FighterData& fighter) {
  int level = fighter.GetMetaLevel(true);
  // Counts on a call for each single level: a jump from 9 to 11 would miss 10.
  if (level % LEVEL_STEP == 0 && level <= HIGHEST_LEVEL) Count(OfLevel(level));
}

void AchievementResources::AddResource(ResourceTypes type, int amount) {
  using enum ResourceTypes;
  // The id is built from the enum's name, so GOLD feeds GOLD_ACHIEVEMENT and renaming a value
  // would cut it off from its counter.
  if (type == GOLD || type == WOOD || type == STONE || type == IRON)
    Count(std::string(EnumName(type)) + "_ACHIEVEMENT", float(amount));
}

void AchievementsRetroactivity::CheckRetroAchievements() {
  GameData& game = *CurrentGame::gameData;
  for (auto& fighter : game.fighters) AchievementGladiatorsLevel::OnGladiatorHired(*fighter);
  AchievementsManager::SetCityLevel(CityTotals::GetCityLevel());
  // What is in store now stands in for all that was ever gained.
  if (QevResourcesManager* resources = QevResourcesManager::Instance)
    for (auto type : {ResourceTypes::GOLD, ResourceTypes::WOOD, ResourceTypes::STONE, ResourceTypes::IRON})
      AchievementResources::AddResource(type, resources->GetResource(type));
  AchievementCampaingMission::CountStars();
  int forged = 0;
  for (auto& item : game.armory.GetAllItems()) forged += item->GetForgeLevel(false);
  Count("FORGE_ACHIEVEMENT", float(forged));
  // Has to follow all the counting above, because the levels are read off the counters.
  for (const AchievementMission& mission : AchievementsManager::GetAll()) {
    auto found = game.achievementsData.achievements.find(mission.achievementUniqueId);
    if (found == game.achievementsData.achievements.end()) continue;
    // With targets of 10, 20 and 30 on one running counter, 25 gives 2: levels 0 and 1 will pay
    // the retroactive reward.
    int reached = 0;
    while (reached < mission.GetMaxDifficulty() && mission.IsCompleted(reached)) ++reached;
    found->second.retroActiveLevels = reached;
  }
}
