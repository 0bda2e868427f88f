#include "rules/achievements/AchievementMission.h"

#include "core/texts/LocalizationManager.h"
#include "core/texts/VeltrinLocalization.h"
#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "engine/base/figures.h"
#include "engine/base/plain_text.h"

DESCRIBE(AchievementMission) {
  FIELDS(achievementUniqueId, titleKey, descriptionKey, customValueKey, path, targetQuantities, rewards,
         retrocompatibilityRewards, category);
}

AchievementsDataModel::AchievementData AchievementMission::Saved() const {
  if (!CurrentGame::gameData) return {};
  auto& all = CurrentGame::gameData->achievementsData.achievements;
  auto found = all.find(achievementUniqueId);
  return found == all.end() ? AchievementsDataModel::AchievementData() : found->second;
}

int AchievementMission::GetCurrentDifficulty() const {
  int level = 0;
  while (level < GetMaxDifficulty() - 1 && IsCompleted(level)) ++level;
  return level;
}
float AchievementMission::GetCurrentQuantity() const { return Saved().currentValue; }
float AchievementMission::GetTargetQuantity(int level) const { return targetQuantities[Clamped(level)]; }

int AchievementMission::GetLastPendingReward() const {
  if (!CurrentGame::gameData) return -1;
  auto& pending = CurrentGame::gameData->achievementsData.pendingRewards;
  auto found = pending.find(achievementUniqueId);
  return found == pending.end() ? -1 : found->second;
}

const RewardCollection& AchievementMission::GetRewardAt(int level) const {
  size_t at = Clamped(level);
  return int(at) < Saved().retroActiveLevels ? retrocompatibilityRewards[at] : rewards[at];
}

std::string AchievementMission::WithValue(const std::string& text) const {
  if (text.find("[VALUE2]") == std::string::npos) return text;
  int number = 0;
  bool isNumber = ReadNumber(customValueKey, number);
  return LocalizationManager::replaceTextTag(text, "[VALUE2]",
                                             isNumber ? customValueKey : VeltrinLocalization::Get(customValueKey));
}
std::string AchievementMission::GetTitle() const { return WithValue(VeltrinLocalization::Get(titleKey)); }
std::string AchievementMission::GetDescription() const {
  int pending = GetLastPendingReward();
  float target = GetTargetQuantity(pending < 0 ? GetCurrentDifficulty() : pending);
  return WithValue(LocalizationManager::replaceTextTag(VeltrinLocalization::Get(descriptionKey), "[VALUE]",
                                                       Grouped(int64_t(target))));
}
