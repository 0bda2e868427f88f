/*
 * Loads the experience assets by fixed paths and derives differences and playing times from the
 * totals that the subclasses supply. The helpers rest on GetLevelTotalExp and GetLevel alone, so
 * they work for curves and tables alike.
 */
#include "core/experience/ExperienceModuleGeneric.h"

DESCRIBE(ExperienceModuleGeneric) { type.Base<DataAsset>(); }

namespace {
ExperienceModuleGeneric* Load(const char* path) { return Assets::Load<ExperienceModuleGeneric>(path); }
}  // namespace

ExperienceModuleGeneric* ExperienceModuleGeneric::City() { return Load("Experience/City"); }
ExperienceModuleGeneric* ExperienceModuleGeneric::Fighter() { return Load("Experience/Fighter"); }
ExperienceModuleGeneric* ExperienceModuleGeneric::FighterOld() { return Load("Experience/FighterOld"); }
ExperienceModuleGeneric* ExperienceModuleGeneric::Hero() { return Load("Experience/Hero"); }
ExperienceModuleGeneric* ExperienceModuleGeneric::Clan() { return Load("Experience/Clan"); }

float ExperienceModuleGeneric::GetNeededExpToLevelUp(int level) const {
  // If level 1 begins at 100 and level 2 at 250, level 2 needs 150.
  return GetLevelTotalExp(level) - GetLevelTotalExp(level - 1);
}

float ExperienceModuleGeneric::GetCurrentLevelExp(float totalExp) const {
  return totalExp - GetLevelTotalExp(GetLevel(totalExp, false));
}

float ExperienceModuleGeneric::CheckGlobalGameplayTimeForLevel(int level, float xpPerMinute) const {
  // Experience over experience per minute gives minutes, and 60 makes hours of them: 6000 at 10 a
  // minute are 10 hours.
  return GetLevelTotalExp(level) / xpPerMinute / 60;
}

float ExperienceModuleGeneric::CheckGameplayTimeSiceTheLastLevel(int level, float xpPerMinute) const {
  // Level 0 is compared with itself and so takes no time.
  return (GetLevelTotalExp(level) - GetLevelTotalExp(std::max(level - 1, 0))) / xpPerMinute / 60;
}
