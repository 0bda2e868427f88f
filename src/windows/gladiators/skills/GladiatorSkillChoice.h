#pragma once
#include "rules/gladiators/skills/FighterSkills.h"

// The skills that a gladiator can choose from, and its choice.
class GladiatorSkillChoice {
 public:
  using Choice = FighterSkills::SkillChoice;
  static bool IsDue(const FighterData& fighter);
  // What was offered and waits, else what its first open place offers: the same each time it is asked.
  static std::optional<Choice> Find(FighterData& fighter);
  // And saves under that name.
  static void Take(FighterData& fighter, const SkillScriptableObject& skill, const Choice& from,
                   const char* step = "SkillSelection");

  static int PlaceOf(UnlockTypes type);  // counted from 0 among those of its kind
  static bool IsPassive(UnlockTypes type) { return type >= UnlockTypes::PassiveSkill1; }

 private:
  static std::optional<UnlockTypes> FirstOpenPlace(const FighterData& fighter);
};
