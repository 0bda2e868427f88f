#pragma once
#include "rules/gladiators/levels/FighterUnlockTables.h"

class ActiveSkillSO;
class GenericLootTable;
class SkillScriptableObject;
struct FighterData;

// Which skills a gladiator may learn. Each slot offers two, settled when the gladiator appears, so that they can be
// shown beforehand and stay the same.
class FighterSkills {
 public:
  using Skills = std::vector<SkillScriptableObject*>;
  using Names = std::vector<std::string>;
  static constexpr const char* ACTIVE_SKILLS_FOLDER = "Skills/Active/";
  static constexpr const char* PASSIVE_SKILLS_FOLDER = "Skills/Passive/";
  static constexpr int ACTIVE_SLOTS = 2, PASSIVE_SLOTS = 3;

  struct SkillChoice {
    Skills skills;
    int level = 0;
    bool active = false;
  };

  static SkillScriptableObject* LoadSkill(const std::string& skillName, bool passive);  // none, with an error
  static std::vector<ActiveSkillSO*> GetActiveSkills(const FighterData& fighter);

  // The same for the same gladiator, what it knows and what was drawn before. Without names of earlier draws its own
  // passive skills are left out.
  Skills GetRandomSkills(bool passive, FighterData& fighter, int quantity, bool reduceChance,
                         const Names* previouslyGenerated = nullptr);
  void GenerateFighterFixedSkills(FighterData& fighter);
  void GenerateFixedSkills(FighterData& fighter, int slots, bool active);
  // Both skills of the slot, or none. Slots count through: two active ones, then three passive ones.
  static Skills GetFixedSkills(const FighterData& fighter, int skillsRollIndex, bool active);

  // What the gladiator can choose from when its present level opened a slot, or when it still has to choose (pending).
  // With a forced entry it is a look ahead and nothing is stored.
  std::optional<SkillChoice> GenerateRandomSetOfSkillsToSelect(
      FighterData& fighter, bool pending, const FighterUnlockTables::UnlockEntry* forced = nullptr);

 private:
  Skills TakeFirstLessons();
  static SkillChoice LoadPending(const FighterData& fighter, const Names& names, bool active);
  bool generatedTwoFirstSkills_ = false;
  bool generateTwoSecondSkills_ = false;
};
