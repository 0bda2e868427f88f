#pragma once
#include "data/items/RewardCollection.h"
#include "data/live_ops/AchievementsDataModel.h"

// Only the basic ones are shown.
ENUM(GlobalDifficulty, int, BASIC, NORMAL, ADVANCED)

// An achievement: so many levels, each with its target and its reward. The counter is in the saved game.
// A mission is one that stops at every level until its reward was claimed, and that the player is given for a while.
struct AchievementMission {
  using GLOBAL_DIFFICULTY = GlobalDifficulty;

  std::string achievementUniqueId;
  std::string titleKey, descriptionKey;
  std::string customValueKey;           // of a text, or a number, that both texts show
  std::string path;                     // on the map; without that road it is not shown
  std::vector<float> targetQuantities;  // by level, each higher than the one before
  std::vector<RewardCollection> rewards;
  std::vector<RewardCollection> retrocompatibilityRewards;  // of levels credited afterwards
  std::vector<int> skipCost;                                // in hard coins
  GLOBAL_DIFFICULTY category = GLOBAL_DIFFICULTY::BASIC;
  bool isAchievement = true;
  bool enabled = true;                               // or nobody counts
  bool persistent = true;                            // a mission that isn't begins its level anew with every match
  bool accumulable = true;                           // or every level counts from the end of the one before
  std::vector<std::string> achievementDependencies;  // whose first level comes before
  DESCRIBED(AchievementMission)

  int GetMaxDifficulty() const { return int(targetQuantities.size()); }
  int GetCurrentDifficulty() const;  // the first level that is not reached; the last one when all are
  float GetAccumulatedQuantity() const { return Saved().currentValue; }  // the counter itself
  float GetAccumulatedQuantity(int level) const;                         // that it has where the level begins to count
  float GetCurrentQuantity(int level) const { return GetAccumulatedQuantity() - GetAccumulatedQuantity(level); }
  float GetCurrentQuantity() const { return GetCurrentQuantity(GetCurrentDifficulty()); }
  float GetTargetQuantity(int level) const;
  float GetProgress() const { return GetCurrentQuantity() / GetTargetQuantity(GetCurrentDifficulty()); }
  bool IsEnabled() const;
  bool IsLocked() const { return Saved().lockedLevel >= 0; }  // until a reward was claimed
  bool IsCompleted(int level) const { return IsReached(level) && IsEnabled(); }
  bool IsCompleted() const { return IsCompleted(GetMaxDifficulty() - 1); }
  int GetLastPendingReward() const;  // the lowest level whose reward waits; -1: none
  const RewardCollection& GetRewardAt(int level) const;
  int GetSkipCostAt(int level) const {
    return skipCost.empty() ? 0 : skipCost[std::min(Clamped(level), skipCost.size() - 1)];
  }

  std::string GetTitle() const;
  std::string GetDescription() const;  // of the level that waits, else of the current one

 private:
  bool IsReached(int level) const { return GetCurrentQuantity(level) >= GetTargetQuantity(level); }
  AchievementsDataModel::AchievementData Saved() const;
  size_t Clamped(int level) const { return size_t(std::clamp(level, 0, GetMaxDifficulty() - 1)); }
  std::string WithValue(const std::string& text) const;
};
