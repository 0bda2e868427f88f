/*
 * Decides whether a statue may be begun, draws its bonus and later hands that over to the placed
 * statue. PRECONFIGURE_STATUE puts the drawn step into the city's cache, and UPGRADE takes it from
 * there, so the draw has to come first. The kind for fighter stats adds a random stat to the same
 * cached bonus.
 */
#include "rules/city/statues/SculptorStatueTaskProperty.h"

#include "core/chance/DependentRandom.h"
#include "core/trade/OrbManager.h"
#include "data/player/CityRecords.h"
#include "data/player/CurrentGame.h"
#include "engine/base/random.h"
#include "rules/city/CityManager.h"
#include "rules/city/buildings/Sculptor.h"
#include "rules/city/statues/SculptorStatue.h"
#include "rules/city/statues/StatueWorkshop.h"

DESCRIBE(SculptorStatueTaskProperty) {
  type.Base<QevTaskProperty>();
  FIELDS(maxOfSameType, orbCost, timeInSeconds);
}
DESCRIBE(SculptorStatueFighterStatsTaskProperty) {
  type.Base<SculptorStatueTaskProperty>();
  FIELDS(possibleCombatStats);
}

// One more than the city holds may be made: it can take the place of another.
bool SculptorStatueTaskProperty::CanCreateTask(const AbstractEntity&, int, std::string& errorMsg) const {
  CityManager& city = *CityManager::Instance;
  auto* sculptor = dynamic_cast<Sculptor*>(city.entities.FindBuilding(UniqueBuildingTypes::SCULPTOR));
  // The first check that fails names the reason. With room for 3 statues, work may begin while 3
  // stand and is refused at 4, whereas WhyNotPlace already refuses at 3.
  errorMsg = !sculptor                             ? "NO SCULPTOR BUILDING FOUND IN CITY ENTITIES"
             : !OrbManager::HasEnoughOrbs(orbCost) ? "NOT_ENOUGH_ORBS"
             : int(city.statues.GetAllStatues().size()) > sculptor->GetMaxStatues() ? "SCULPTOR_STATUE_GLOBAL_LIMIT"
                                                                                    : "";
  return errorMsg.empty();
}

void SculptorStatueTaskProperty::DoTaskAction(Veltrin::TaskManaging::Task& task) {
  QevTaskProperty::DoTaskAction(task);
  // The statue comes from the workshop and not from the task. With none there, only the action of
  // the base class is done.
  if (SculptorStatue* statue = StatueWorkshop::GetSculptorStatue()) DoAction(task.type, *statue);
}

void SculptorStatueTaskProperty::DoAction(TaskTypes type, SculptorStatue& statue) {
  CityRecords& game = CurrentGame::City();
  if (type == TaskTypes::PRECONFIGURE_STATUE) {
    // The index drawn from the chances is the step itself, from which GetEffect makes the value.
    int step = Zuv::DependentRandom::WhatProcked(statue.GetId(), statue.GetChances());
    game.AddCacheBonusData(std::make_shared<BonusData>(statue.GetId(), statue.bonusType, step, ""));
  }
  if (type != TaskTypes::UPGRADE) return;
  statue.IncreaseBuildingLevel();
  SculptorStatue::Bonus bonus = game.GetCacheBonusData();
  // It was drawn under the id of the template in the workshop. From here on it must carry that of
  // the placed statue, by which GetStatueBonusData looks it up.
  bonus->buildingId = statue.GetId();
  bonus->cachedValue = statue.GetBonusValue(*bonus);
  game.AddSculptorStatueBonus(bonus);
  if (statue.bonusIsGlobal) game.RegisterGlobalStatueBonus(*bonus);
}

void SculptorStatueFighterStatsTaskProperty::DoAction(TaskTypes type, SculptorStatue& statue) {
  // Goes first in both cases: it creates the cached bonus that the stat is written into, and on
  // UPGRADE it stores the bonus before the gladiators are refreshed.
  SculptorStatueTaskProperty::DoAction(type, statue);
  if (type != TaskTypes::PRECONFIGURE_STATUE) return CityManager::Instance->gladiators.RefreshGladiators();
  int picked = Random::General().Range(0, int(possibleCombatStats.size()));
  // The list of stats must not be empty, as at() throws when there is nothing at the index.
  CurrentGame::City().GetCacheBonusData()->randomProperty = possibleCombatStats.at(size_t(picked));
}
