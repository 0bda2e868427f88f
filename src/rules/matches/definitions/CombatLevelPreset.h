#pragma once
#include "engine/world/object.h"
#include "rules/gladiators/enemies/FighterGenerationOverrideFields.h"
#include "rules/gladiators/enemies/FighterPresetSO.h"

class ScenarioTrapPreset;

// The enemy side of one round: who stands where.
class CombatLevelPreset : public DataAsset {
 public:
  struct FighterPosition {
    AssetRef<FighterPresetSO> fighterPreset;
    FighterTypes type = FighterTypes::SWORD_SHIELD;
    vec3 position{0};
    quat orientation = FromEuler({0, 270, 0});  // towards the player's side
    bool isBoss = false;
    std::vector<ActiveSkillSO::ActiveSkillSOSerializable> activeSkills;
    std::vector<PassiveSkillSO::PassiveSkillSOSerializable> passiveSkills;
    std::optional<SavableSkinConfig> skinColorConfigOverride;
    std::string nameOverride;
    float fighterScale = 1;

    FighterGenerationOverrideFields Overrides() const;
    DESCRIBED(FighterPosition)
  };
  std::vector<FighterPosition> fighterPositions;
  bool randomPositions = false;  // on safe cells instead of the listed ones
  DESCRIBED_CLASS(CombatLevelPreset)

  // Whether all places are beside the traps, and on cells that are safe from them.
  static bool CheckCompatibility(const CombatLevelPreset* combatPreset, const ScenarioTrapPreset* trapPreset);
};
