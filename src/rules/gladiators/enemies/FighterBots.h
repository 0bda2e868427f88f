#pragma once
#include "engine/base/curve.h"
#include "rules/gladiators/enemies/FighterGenerationOverrideFields.h"
#include "rules/gladiators/enemies/FighterPresetSO.h"
#include "rules/gladiators/recruits/FighterCustomization.h"

class FighterSkills;

// Gladiators that the player does not own: enemies, opponents, and the records that heroes start from.
class FighterBots {
 public:
  using Fighter = std::shared_ptr<FighterData>;
  struct Strength {
    int value = 0;  // a combat power, or a meta level
    bool isMetaLevel = false;
    float powerMultiplier = 1;  // of a preset's own power
  };

  FighterBots(FighterCustomization& customization, FighterSkills& skills)
      : customization_(customization), skills_(skills) {}

  // Class ALL: any but heroes. The reference is the match's level, for unlocks and equipment; 0: the gladiator's own.
  Fighter GenerateAIFighterData(FighterTypes type, int metalevelReference, const Strength& strength,
                                const FighterPresetSO* preset = nullptr, bool isAI = true, int initialRank = 0,
                                const FighterGenerationOverrideFields* overrides = nullptr);
  std::vector<Fighter> GenerateBunchOfAIFighterData(FighterTypes type, int power, int quantity, int combatMetaLevel);

  // Between two levels; the fraction goes into the enemy's stats.
  static float GetTweakedMetalevel(FighterTypes type, int power, bool realPower);
  static int GetMetaLevelBasedOnPower(FighterTypes type, int power, bool realPower);
  static float GetMetalevelTweakForAI(FighterTypes type, int power, bool realPower);

  // Fills a skill slot that is open, raising the skill to the slot's level if wanted.
  void FillSkillUsingUnlocksHelper(SkillScriptableObject* skill, bool setSkillLevelBasedOnUnlockLevel,
                                   UnlockTypes unlock, int skillIndex, bool passive, bool assignRandomSkillIfEmpty,
                                   FighterData& fighter);

 private:
  struct Slot {
    SkillScriptableObject* skill = nullptr;
    int level = -1;
  };
  static void SetLevel(FighterData& fighter, const Strength& strength, const FighterPresetSO& preset);
  static void SetEquipment(FighterData& fighter, const FighterPresetSO& preset);
  static void SetUnlocks(FighterData& fighter, const FighterPresetSO& preset);
  void SetSkills(FighterData& fighter, const std::vector<Slot>& slots, bool passive, bool automatically);
  FighterCustomization& customization_;
  FighterSkills& skills_;
};
