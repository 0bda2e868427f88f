/*
 * Answers the questions of save migrations by passing them on to the running game's rules: level
 * tables, fighter skills, league divisions and building templates. Nothing is kept here between
 * calls. Some answers only read, while others work on the fighter handed in or add to the player's
 * orbs.
 */
#include "flow/GameMigrationRules.h"

#include "core/experience/ExperienceModuleGeneric.h"
#include "core/trade/OrbManager.h"
#include "rules/city/Building.h"
#include "rules/city/CityConstruction.h"
#include "rules/city/statues/SculptorStatue.h"
#include "rules/fight/skills/SkillScriptableObject.h"
#include "rules/gladiators/FighterManager.h"
#include "rules/gladiators/FighterSettings.h"
#include "rules/league/LeagueEvent.h"

using Unlocks = std::vector<MigrationRules::Unlock>;

Unlocks GameMigrationRules::GetUnlocks(const FighterData& fighter, int metaLevel) {
  Unlocks unlocks;
  for (auto& entry : FighterLevels::GetUnlocks(fighter.initialRank, metaLevel, fighter.type == FighterTypes::HERO))
    unlocks.push_back({entry.unlockType, entry.value});
  return unlocks;
}

std::vector<std::string> GameMigrationRules::GetRandomSkills(bool passive, FighterData& fighter, int count) {
  std::vector<std::string> names;
  for (auto* skill : FighterManager::Instance().skills.GetRandomSkills(passive, fighter, count, true))
    names.push_back(skill->ID());
  return names;
}

void GameMigrationRules::GenerateFighterFixedSkills(FighterData& fighter) {
  FighterManager::Instance().skills.GenerateFighterFixedSkills(fighter);
}

int GameMigrationRules::MaxTraining() { return FighterSettings::Get().maxTraining; }
void GameMigrationRules::ResetTrainingLost(FighterData& fighter) { FighterLevels::ResetTrainingLost(fighter); }

float GameMigrationRules::GetExpProgressInOldData(const FighterData& fighter) {
  FighterData copy = fighter;  // asking repairs what is too little by the old curve
  return FighterLevels::GetExpProgress(copy, false, true);
}

float GameMigrationRules::GetExpOfLevelStart(const FighterData& fighter, int metaLevel) {
  // Heroes and other fighters climb separate experience curves, so the fighter's type must be
  // right before this is asked.
  auto* levels =
      fighter.type == FighterTypes::HERO ? ExperienceModuleGeneric::Hero() : ExperienceModuleGeneric::Fighter();
  return levels->GetLevelTotalExp(metaLevel);
}

// Finds the orb cost through the template of the statue's original prefab. Nothing is paid back
// when no template is found, when it is no SculptorStatue or when it has no task property.
bool GameMigrationRules::GiveBackOrbCost(const BuildingData& statue) {
  auto* kind = dynamic_cast<SculptorStatue*>(CityConstruction::FindTemplate(statue.originalPrefab));
  if (!kind || !kind->statueTaskProperty) return false;
  OrbManager::Add(kind->statueTaskProperty->orbCost);
  return true;
}

std::vector<MigrationRules::Division> GameMigrationRules::NewLeague() {
  std::vector<Division> league;
  // The order of LeagueEvent's list is kept, so a division has the same index in both.
  for (const DivisionInfo& division : LeagueEvent::Get().divisions)
    league.push_back({division.fameToFallDivision, division.fameToAscendDivision});
  return league;
}

int GameMigrationRules::GetCityLevel(int xp) { return ExperienceModuleGeneric::City()->GetLevel(float(xp), false); }

// An empty optional means that no build steps are known: the template is missing, disabled or
// without a build task. A task without levels gives an empty list instead, so a caller can tell
// the two apart.
std::optional<std::vector<int>> GameMigrationRules::GetXpGains(const BuildingData& building) {
  const Building* kind = CityConstruction::FindTemplate(building.originalPrefab);
  const BuildingTaskProperty* steps = kind && kind->IsEnabled() ? kind->GetBuildTaskProperty() : nullptr;
  if (!steps) return std::nullopt;
  std::vector<int> gains;
  for (auto& step : steps->levels) gains.push_back(step.xpGain);
  return gains;
}
