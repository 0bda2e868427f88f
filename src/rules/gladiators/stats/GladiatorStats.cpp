/*
 * Gives a gladiator's stats at a chosen level and ascension: Original clones the template of its
 * hero or class, and At fills that clone, global bonus included.
 */
#include "rules/gladiators/stats/GladiatorStats.h"

#include "rules/gladiators/classes/FighterClasses.h"
#include "rules/gladiators/heroes/HeroFightersUnlocks.h"

GladiatorStats::Stats GladiatorStats::Original(const FighterData& fighter) {
  const FighterStats* original = fighter.type == FighterTypes::HERO
                                     ? HeroFightersUnlocks::Get().GetHeroStats(fighter.name)
                                     : FighterClasses::GetFighterStats(fighter.type);
  return original ? original->Clone() : nullptr;
}

GladiatorStats::Stats GladiatorStats::At(const FighterData& fighter, int metaLevel, int ascensionLevel) {
  Stats stats = Original(fighter);
  // Without a template the result is an empty object, so callers of At needn't check for null.
  if (!stats) return std::make_shared<FighterStats>();
  FighterStatsSetUp::StatBonus bonus = FighterStatsSetUp::GetGlobalBonus(*stats);
  FighterStatsSetUp::InitializeFighterStats(*stats, fighter, metaLevel, ascensionLevel, &bonus);
  return stats;
}
