#pragma once
#include "engine/base/type.h"

// The player's achievements, by their ids.
struct AchievementsDataModel {
  struct AchievementData {
    float currentValue = 0;
    int timesAssigned = 0;
    int lockedLevel = -1;       // at which a mission waits for its reward to be claimed
    int retroActiveLevels = 0;  // credited afterwards for what was done before
    std::string m_missionId;
    int m_missionFixedDifficulty = -1;
    DESCRIBED(AchievementData)
  };

  OrderedMap<std::string, AchievementData> achievements;
  OrderedMap<std::string, int> pendingRewards;                   // the lowest level whose reward is not claimed
  std::optional<std::vector<std::string>> assignedAchievements;  // by slot; an empty one holds no text
  DESCRIBED(AchievementsDataModel)
};
