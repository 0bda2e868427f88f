#pragma once
#include "engine/files/assets.h"

// Turns a total of experience into a level and back. Levels count from 0.
class ExperienceModuleGeneric : public DataAsset {
 public:
  static ExperienceModuleGeneric* City();
  static ExperienceModuleGeneric* Fighter();
  static ExperienceModuleGeneric* FighterOld();  // as saves had it before the present curve
  static ExperienceModuleGeneric* Hero();
  static ExperienceModuleGeneric* Clan();

  virtual float GetNeededExpToLevelUp(int level) const;  // from the level before
  virtual float GetLevelTotalExp(int level) const = 0;   // at which the level begins
  virtual int GetLevel(float totalExp, bool minLevelReturnsOne) const = 0;
  virtual float GetLevelProgress(float experience) const = 0;  // 0 to 1 on the way to the next
  virtual int GetMaxLevel() const = 0;

  float GetCurrentLevelExp(float totalExp) const;
  // Hours of play that a level takes, from the start or from the level before.
  float CheckGlobalGameplayTimeForLevel(int level, float xpPerMinute) const;
  float CheckGameplayTimeSiceTheLastLevel(int level, float xpPerMinute) const;
  DESCRIBED_CLASS(ExperienceModuleGeneric)
};
