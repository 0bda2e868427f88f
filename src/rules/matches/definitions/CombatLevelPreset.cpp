/*
 * Describes the enemies' placement to the type system and tests whether it can share an arena with
 * a layout of traps. The test compares listed positions only, so it passes at once when positions
 * are random or either preset is absent.
 */
#include "rules/matches/definitions/CombatLevelPreset.h"

#include "rules/fight/ScenarioTrapPreset.h"

DESCRIBE(CombatLevelPreset::FighterPosition) {
  FIELDS(fighterPreset, type, position, orientation, isBoss, activeSkills, passiveSkills, skinColorConfigOverride,
         nameOverride, fighterScale);
}
DESCRIBE(CombatLevelPreset) {
  type.Base<DataAsset>();
  FIELDS(fighterPositions, randomPositions);
}

FighterGenerationOverrideFields CombatLevelPreset::FighterPosition::Overrides() const {
  return {nameOverride, activeSkills, passiveSkills, skinColorConfigOverride};
}

bool CombatLevelPreset::CheckCompatibility(const CombatLevelPreset* combatPreset,
                                           const ScenarioTrapPreset* trapPreset) {
  if (!combatPreset || combatPreset->randomPositions || !trapPreset) return true;
  // On the same cell.
  auto isNear = [](const auto& places, vec3 position) {
    // Distances below 1.5 count as one cell: places 1 apart match, places 2 apart do not.
    return std::any_of(places.begin(), places.end(),
                       [&](auto& place) { return glm::distance(place.position, position) < 1.5f; });
  };
  auto fits = [&](const FighterPosition& fighter) {
    // Both conditions must hold, so an empty safeCellList rejects every listed fighter, while a
    // preset without fighters passes.
    return !isNear(trapPreset->scenarioTraps, fighter.position) && isNear(trapPreset->safeCellList, fighter.position);
  };
  return std::all_of(combatPreset->fighterPositions.begin(), combatPreset->fighterPositions.end(), fits);
}
