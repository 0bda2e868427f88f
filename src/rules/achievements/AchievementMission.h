#pragma once
#include "data/items/RewardCollection.h"
#include "data/live_ops/AchievementsDataModel.h"

// Only the basic ones are shown.
ENUM(GlobalDifficulty, int, BASIC, NORMAL, ADVANCED)

// An achievement: so many levels, each with its target and its reward. The counter is in the saved game.
struct AchievementMission {
  using GLOBAL_DIFFICULTY = GlobalDifficulty;

  std::string achievementUniqueId;
  std::string titleKey, descriptionKey;
  std::string customValueKey;           // of a text, or a number, that both texts show
  std::string path;                     // on the map; without that road it is not shown
  std::vector<float> targetQuantities;  // by level, each higher than the one before
  std::vector<RewardCollection> rewards;
  std::vector<RewardCollection> retrocompatibilityRewards;  // of levels credited afterwards
  GLOBAL_DIFFICULTY category = GLOBAL_DIFFICULTY::BASIC;
  DESCRIBED(AchievementMission)

  int GetMaxDifficulty() const { return int(targetQuantities.size()); }
  int GetCurrentDifficulty() const;  // the first level that is not reached; the last one when all are
  float GetCurrentQuantity() const;
  float GetTargetQuantity(int level) const;
  float GetProgress() const { return GetCurrentQuantity() / GetTargetQuantity(GetCurrentDifficulty()); }
  bool IsCompleted(int level) const { return GetCurrentQuantity() >= GetTargetQuantity(level); }
  bool IsCompleted() const { return IsCompleted(GetMaxDifficulty() - 1); }
  int GetLastPendingReward() const;  // the lowest level whose reward waits; -1: none
  const RewardCollection& GetRewardAt(int level) const;

  std::string GetTitle() const;
  std::string GetDescription() const;  // of the level that waits, else of the current one

 private:
  AchievementsDataModel::AchievementData Saved() const;
  size_t Clamped(int level) const { return size_t(std::clamp(level, 0, GetMaxDifficulty() - 1)); }
  std::string WithValue(const std::string& text) const;
};
