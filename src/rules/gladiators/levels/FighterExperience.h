#pragma once
#include "data/gladiators/FighterData.h"

class ExperienceModuleGeneric;

// What a gladiator's experience means for its level. The old data are the curve of saves before the present one.
class FighterExperience {
 public:
  static ExperienceModuleGeneric* ExpModule();
  static ExperienceModuleGeneric* ExpModuleOld();
  static ExperienceModuleGeneric* ExpModuleHero();

  // Gathered since the level began; repairs a player's gladiator that has less than its level asks for.
  static int GetNeededExpToNextLevel(FighterData& fighter, bool useOldData = false);
  static int GetRelativeExpToNextLevel(const FighterData& fighter, bool useOldData = false);  // size of the level
  static bool CanLevelUp(FighterData& fighter);
  static bool CanPromote(FighterData& fighter);
  static bool HasEnoughExperience(FighterData& fighter) { return CanLevelUp(fighter) || CanPromote(fighter); }
  // True at the last level of every rank but the highest.
  static bool CanPromote(int rank, int metaLevel);
  static float GetExpProgress(FighterData& fighter, bool unclamped = false, bool useOldData = false);
  static int GetTotalExpToNextLevel(const FighterData& fighter);
  static int GetAccumulatedExpInSpecificLevel(const FighterData& fighter, int level);
  static void SetCurrentMetalevelXPToLevelPercentaje(FighterData& fighter, float fraction);

 private:
  static float LevelStart(const FighterData& fighter, int metaLevel, bool useOldData = false);
};
