/*
 * Works out the level, progress, reward and texts of an achievement from its table row and the
 * counter in the saved game. The row itself holds no progress: Saved looks it up at each call, and
 * without a game or an entry it answers with defaults. Levels are clamped before they index a
 * list, which takes at least one target for granted.
 */
#include "rules/achievements/AchievementMission.h"

#include <numeric>

#include "core/texts/LocalizationManager.h"
#include "core/texts/VeltrinLocalization.h"
#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "engine/base/figures.h"
#include "engine/base/plain_text.h"
#include "rules/achievements/AchievementsManager.h"

DESCRIBE(AchievementMission) {
  FIELDS(achievementUniqueId, titleKey, descriptionKey, customValueKey, path, targetQuantities, rewards,
         retrocompatibilityRewards, skipCost, category, isAchievement, enabled, persistent, accumulable,
         achievementDependencies);
}

AchievementsDataModel::AchievementData AchievementMission::Saved() const {
  if (!CurrentGame::gameData) return {};
  auto& all = CurrentGame::gameData->achievementsData.achievements;
  auto found = all.find(achievementUniqueId);
  // A copy, so writing to it would not reach the saved game.
  return found == all.end() ? AchievementsDataModel::AchievementData() : found->second;
}

int AchievementMission::GetCurrentDifficulty() const {
  int level = 0;
  while (level < GetMaxDifficulty() - 1 && IsReached(level)) ++level;
  return level;
}
float AchievementMission::GetAccumulatedQuantity(int level) const {
  if (accumulable) return 0;
  // Adds up the targets below the level: with 5, 12 and 20, level 2 begins at 17.
  return std::accumulate(targetQuantities.begin(), targetQuantities.begin() + int(Clamped(level)), 0.0f);
}
bool AchievementMission::IsEnabled() const {
  // An id that the table lacks holds nothing back. The earlier one is asked for its own
  // dependencies too, so these must not form a circle.
  return enabled && std::all_of(achievementDependencies.begin(), achievementDependencies.end(), [](auto& id) {
           const AchievementMission* earlier = AchievementsManager::Get(id);
           return !earlier || earlier->IsCompleted(0);
         });
}
float AchievementMission::GetTargetQuantity(int level) const { return targetQuantities[Clamped(level)]; }

int AchievementMission::GetLastPendingReward() const {
  if (!CurrentGame::gameData) return -1;
  auto& pending = CurrentGame::gameData->achievementsData.pendingRewards;
  auto found = pending.find(achievementUniqueId);
  return found == pending.end() ? -1 : found->second;
}

const RewardCollection& AchievementMission::GetRewardAt(int level) const {
  size_t at = Clamped(level);
  // With two levels credited afterwards, 0 and 1 pay from the retroactive list and 2 pays the
  // usual reward.
  return int(at) < Saved().retroActiveLevels ? retrocompatibilityRewards[at] : rewards[at];
}

std::string AchievementMission::WithValue(const std::string& text) const {
  if (text.find("[VALUE2]") == std::string::npos) return text;
  int number = 0;
  // A number is shown as it stands; anything else is taken for a text key.
  bool isNumber = ReadNumber(customValueKey, number);
  return LocalizationManager::replaceTextTag(text, "[VALUE2]",
                                             isNumber ? customValueKey : VeltrinLocalization::Get(customValueKey));
}
std::string AchievementMission::GetTitle() const { return WithValue(VeltrinLocalization::Get(titleKey)); }
std::string AchievementMission::GetDescription() const {
  int pending = GetLastPendingReward();
  float target = GetTargetQuantity(pending < 0 ? GetCurrentDifficulty() : pending);
  return WithValue(
      LocalizationManager::replaceTextTag(VeltrinLocalization::Get(descriptionKey), "[VALUE]", Decimal(target, 2)));
}
