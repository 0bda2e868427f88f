#pragma once
#include "data/gladiators/FighterData.h"
#include "rules/fight/stats/FighterStats.h"
#include "rules/gladiators/stats/HeroAscensionStatsTable.h"

struct EquipableItemDefinition;

// Fills a gladiator's stats from its class, level, training, rarity, items, ascension, passive skills and bonuses.
class FighterStatsSetUp {
 public:
  using StatBonus = OrderedMap<StatType, float>;  // 0.1: a tenth more

  // With training -1 the gladiator's own. Whatever was registered before is gone.
  static void InitializeFighterStats(FighterStats& stats, const FighterData& fighter, int metaLevel,
                                     int heroAscensionLevel, const StatBonus* bonus, float training = -1);
  static void InitializeFighterStats(FighterStats& stats, const FighterData& fighter, const StatBonus* bonus) {
    InitializeFighterStats(stats, fighter, fighter.GetMetaLevel(false), fighter.GetAscensionLevel(false), bonus);
  }
  // The base values alone, without anything that the gladiator owns or has learnt.
  static void InitializeFighterStats(FighterStats& stats, int metaLevel, Rarity rarity, float trainingProgress,
                                     bool isAI, float metaLevelTweak, bool isHero);
  static float ApplyEloModifer(float finalBaseValue, const FighterStats& stats, StatType type);
  static float GetEloStatWeight(StatType type);
  static const HeroAscensionStatsTable::HeroLevelAscension& GetHeroStatAscensionAtLevel(int level) {
    return HeroAscensionStatsTable::GetHeroStatAscensionAtLevel(level);
  }
  static StatBonus GetGlobalBonus(const FighterStats& stats);  // of the player's city and clan

  // By how much the shown power would change with that item in its slot.
  static int IsFighterBetterEquipped(const FighterData& fighter, FighterStats& stats,
                                     const EquipableItemDefinition& item, std::shared_ptr<EquipableItemData> itemData);
};
