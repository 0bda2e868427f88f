#pragma once
#include "engine/world/component.h"
#include "rules/gladiators/enemies/FighterBots.h"
#include "rules/gladiators/levels/FighterLevels.h"
#include "rules/gladiators/models/FighterModels.h"
#include "rules/gladiators/recruits/FighterRecruits.h"
#include "rules/gladiators/skills/FighterSkills.h"

// Everything that others ask or do about gladiators outside a fight: here whatever concerns several of its parts, each
// of which can be used and read by itself. What needs no state is asked of the classes alone, as in
// FighterLevels::CanPromote; FighterClasses, FighterItems and FighterStatsSetUp have none at all.
class FighterManager : public Component {
 public:
  FighterLevels levels;
  FighterSkills skills;
  FighterCustomization customization;
  FighterRecruits recruits{customization, skills};
  FighterBots bots{customization, skills};
  FighterModels models{*this};
  static FighterManager& Instance();

  // More about the groups in which looks are unlocked: FighterTypeUnlockSO.
  static int GetFighterHqUnlockLevel(FighterTypes type);
  static void UnlockGladiatorTypeByInApp(UnlockGroup group);

  static const FighterStats* GetHeroStats(const std::string& heroName);
  // One ascension more, up to the highest, with its effect on the stats.
  static void HeroAscensionLevelUp(FighterData& fighter, FighterStats& stats);
  // Writes down how strong it is now, with what it wears and, where wanted, what its city adds.
  static void RefreshPower(FighterData& fighter, bool withBonus = true);
  static void SetFighterName(FighterData& fighter, const std::string& name);
  DESCRIBED_CLASS(FighterManager)

 protected:
  void OnCreate() override;
};
