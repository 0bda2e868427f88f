#pragma once
#include "engine/world/component.h"
#include "rules/gladiators/classes/FighterClasses.h"
#include "rules/gladiators/classes/FighterItems.h"
#include "rules/gladiators/enemies/FighterBots.h"
#include "rules/gladiators/levels/FighterLevels.h"
#include "rules/gladiators/models/FighterModels.h"
#include "rules/gladiators/recruits/FighterRecruits.h"
#include "rules/gladiators/skills/FighterSkills.h"

// Everything that others ask or do about gladiators outside a fight. Each of its parts is a class in a folder of its
// own, which can be used and read by itself.
class FighterManager : public Component,
                       public FighterClasses,
                       public FighterItems,
                       public FighterLevels,
                       public FighterSkills,
                       public FighterCustomization,
                       public FighterRecruits,
                       public FighterBots,
                       public FighterStatsSetUp,
                       public FighterModels {
 public:
  FighterManager()
      : FighterRecruits(*this, *this), FighterBots(*this, *this), FighterModels(static_cast<const Mortal&>(*this)) {}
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
