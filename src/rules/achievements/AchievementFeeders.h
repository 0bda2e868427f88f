#pragma once
#include "data/enums/FighterTypes.h"
#include "data/enums/MatchDifficulties.h"
#include "data/enums/ResourceTypes.h"
#include "data/items/ConsumableItemData.h"
#include "rules/items/consumables/ConsumableItemDefinition.h"

class AbstractFighter;
struct FighterData;
struct MatchResult;

// What counts for which achievement.

struct AchievementCampaingMission {
  // The stars of every road, which is what was won there. Counted anew, so that none is counted twice.
  static void CountStars();
};

struct AchievementCombats {
  static void AddEnemyDead(const FighterData& fighter);
  static void AddMatchSnapshootWhenWin(const MatchResult& result);
  static void AddChallengeAchievement(MatchDifficulties difficulty);
};

struct AchievementConsumables {
  static void AddConsumable(ConsumableType type);
};

struct AchievementGladiatorsLevel {
  static void OnGladiatorHired(const FighterData& fighter);
  static void OnGladiatorLevelUp(const FighterData& fighter);
};

struct AchievementResources {
  static void AddResource(ResourceTypes type, int amount);
};

struct AchievementsRetroactivity {
  // Credits, once, what a player did before there were achievements, and marks the levels that this reaches.
  static void CheckRetroAchievements();
};
