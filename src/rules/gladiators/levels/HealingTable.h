#pragma once
#include "data/gladiators/FighterData.h"
#include "data/resources/QevResourcesCollection.h"

// What it takes to heal a gladiator of one level from nothing.
struct HealingTaskPropertyLevels {
  QevResourcesCollection cost;
  float healingTime = 0;  // seconds

  float GetTaskTime(float normalizedHealth, float buildingTimeFactor) const;
  // Never for less than a handful.
  QevResourcesCollection GetTaskCost(float normalizedHealth, float reduction) const;
  static float HealthOf(const FighterData& fighter);  // whatever a damaged save holds
};

// The same by level, for heroes and for all others: Balance/Healing.
namespace HealingTable {
HealingTaskPropertyLevels Of(const FighterData& fighter);
}  // namespace HealingTable
