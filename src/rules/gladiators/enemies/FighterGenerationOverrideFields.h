#pragma once
#include "data/gladiators/SavableSkinConfig.h"
#include "rules/fight/skills/SkillScriptableObject.h"

// What one place of a combat level changes about the preset that stands there.
struct FighterGenerationOverrideFields {
  std::string fighterName;
  std::vector<ActiveSkillSO::ActiveSkillSOSerializable> activeSkills;
  std::vector<PassiveSkillSO::PassiveSkillSOSerializable> passiveSkills;
  std::optional<SavableSkinConfig> skinConfigColorOverride;  // only its colours count

  bool OverrideName() const { return !fighterName.empty(); }
  bool OverrideActiveSkills() const { return !activeSkills.empty(); }
  bool OverridePassvieSkills() const { return !passiveSkills.empty(); }
  bool OverrideSkinColorConfig() const { return skinConfigColorOverride.has_value(); }
};
