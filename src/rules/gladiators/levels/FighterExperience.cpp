/*
 * Turns a gladiator's total experience into progress within his level. The total keeps running
 * across levels, so the methods compare it with LevelStart(), the total at which a level begins on
 * the curve of his class. Some queries take the record as mutable because they may repair it on
 * the way.
 */
#include "rules/gladiators/levels/FighterExperience.h"

#include "core/experience/ExperienceModuleGeneric.h"
#include "engine/base/log.h"

ExperienceModuleGeneric* FighterExperience::ExpModule() { return ExperienceModuleGeneric::Fighter(); }
ExperienceModuleGeneric* FighterExperience::ExpModuleOld() { return ExperienceModuleGeneric::FighterOld(); }
ExperienceModuleGeneric* FighterExperience::ExpModuleHero() { return ExperienceModuleGeneric::Hero(); }

float FighterExperience::LevelStart(const FighterData& fighter, int metaLevel, bool useOldData) {
  // Heroes have one curve, so useOldData makes no difference for them.
  auto* module = fighter.type == FighterTypes::HERO ? ExpModuleHero() : useOldData ? ExpModuleOld() : ExpModule();
  return module->GetLevelTotalExp(metaLevel);
}

int FighterExperience::GetNeededExpToNextLevel(FighterData& fighter, bool useOldData) {
  float start = LevelStart(fighter, fighter.lvlData.metaLvl, useOldData);
  // Counts what was gathered since the level began: a start of 100 and a total of 130 give 30.
  float gathered = float(fighter.totalExperience) - start;
  if (gathered < 0 && !fighter.isAI) {
    Log::Error("[ERROR] Fighter {0} has negative experience. Autofix applied", fighter.name);
    // A total of 90 is lifted to the start of 100, and the result is 0. AI gladiators keep the
    // negative value.
    fighter.totalExperience += int(std::ceil(-gathered));
    gathered = float(fighter.totalExperience) - start;
  }
  return int(std::floor(gathered));
}

int FighterExperience::GetRelativeExpToNextLevel(const FighterData& fighter, bool useOldData) {
  int level = fighter.lvlData.metaLvl;
  // The size of the level: starts of 100 and 250 give 150.
  return int(std::floor(LevelStart(fighter, level + 1, useOldData) - LevelStart(fighter, level, useOldData)));
}

bool FighterExperience::CanLevelUp(FighterData& fighter) {
  // The last level of a rank is left out, as going on from there takes a promotion.
  return fighter.lvlData.lvl < FighterData::LEVELS_PER_RANK - 1 &&
         GetNeededExpToNextLevel(fighter) >= GetRelativeExpToNextLevel(fighter);
}

bool FighterExperience::CanPromote(FighterData& fighter) {
  return CanPromote(fighter.lvlData.rank, fighter.lvlData.metaLvl) &&
         GetNeededExpToNextLevel(fighter) >= GetRelativeExpToNextLevel(fighter);
}

bool FighterExperience::CanPromote(int rank, int metaLevel) {
  // True only on the last level of a rank: rank 0 needs meta level LEVELS_PER_RANK - 1. The
  // player's highest rank has no next one.
  return rank + 1 != FighterData::MAX_RANKS_PLAYER && FighterData::LEVELS_PER_RANK * (rank + 1) == metaLevel + 1;
}

float FighterExperience::GetExpProgress(FighterData& fighter, bool unclamped, bool useOldData) {
  int size = GetRelativeExpToNextLevel(fighter, useOldData);
  // Avoids dividing by zero where the next level starts no higher.
  if (size == 0 || fighter.totalExperience == 0) return 0;
  float progress = float(GetNeededExpToNextLevel(fighter, useOldData)) / float(size);
  return unclamped ? progress : std::clamp(progress, 0.0f, 1.0f);
}

int FighterExperience::GetTotalExpToNextLevel(const FighterData& fighter) {
  return int(std::floor(LevelStart(fighter, fighter.lvlData.metaLvl + 1)));
}

int FighterExperience::GetAccumulatedExpInSpecificLevel(const FighterData& fighter, int level) {
  // Rounds up, so that a start of 100.4 gives 101, a total that has really reached the level.
  return int(std::ceil(LevelStart(fighter, level)));
}

void FighterExperience::SetCurrentMetalevelXPToLevelPercentaje(FighterData& fighter, float fraction) {
  float start = LevelStart(fighter, fighter.lvlData.metaLvl);
  float size = LevelStart(fighter, fighter.lvlData.metaLvl + 1) - start;
  // Half of a level from 100 to 250 makes 175. A fraction of 1 gives the next level's start, but
  // lvlData isn't changed here.
  fighter.ModifyXp(int(std::ceil(start + size * std::clamp(fraction, 0.0f, 1.0f))));
}
