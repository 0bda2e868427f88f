/*
 * Describes the achievement records, each with its progress and mission, and the lists kept beside
 * them.
 */
#include "data/live_ops/AchievementsDataModel.h"

DESCRIBE(AchievementsDataModel::AchievementData) {
  type.Name("AchievementsDataModel.AchievementData");
  FIELDS(currentValue, timesAssigned, lockedLevel, retroActiveLevels, m_missionId, m_missionFixedDifficulty);
  // An empty mission id counts as none.
  type.NoneWhenEmpty({"m_missionId"});
}

DESCRIBE(AchievementsDataModel) { FIELDS(achievements, pendingRewards, assignedAchievements); }
