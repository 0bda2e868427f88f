/*
 * Heals gladiators as timed, paid tasks on top of ActionBuilding. Limits and the time multiplier
 * come from the building's sheet, while time and cost follow the fighter's health in a healing
 * table. CanDoAction checks for a free place, DoAction turns away those who are healed or busy
 * before the base class starts the task, and HandleTask shows particles at the end.
 */
#include "rules/city/buildings/Infirmary.h"

#include "core/effects/ParticleSystemManager.h"
#include "core/tasks/TaskManager.h"
#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "engine/base/log.h"
#include "rules/city/CityConstruction.h"
#include "rules/city/gladiators/CityFighter.h"
#include "rules/city/levels/BuildingSheet.h"
#include "rules/gladiators/levels/HealingTable.h"

DESCRIBE(Infirmary) {
  type.Base<ActionBuilding>();
  FIELDS(healParticles);
}

using Veltrin::TaskManaging::Status;
using Veltrin::TaskManaging::TaskManager;

int Infirmary::GetMaxGladiatorsHealing(int row) const {
  return BuildingSheet::Of(GetOriginalPrefabName())
      .Whole("MAX_HEALING_FIGHTERS", row, "Infirmary max gladiators healing");
}
float Infirmary::GetTimeFactor(int row) const {
  return BuildingSheet::Of(GetOriginalPrefabName()).Number("HEALING_TIME_MULTIPLIER", row, "Infirmary time factor");
}
float Infirmary::GetHealingTime(const FighterData& fighter) const {
  float health = HealingTaskPropertyLevels::HealthOf(fighter);
  return HealingTable::Of(fighter).GetTaskTime(health, GetTimeFactor()) *
         GetTimeBonusReduction(BonusTypes::HEALING_TRAINING_TIME);
}
float Infirmary::GetHealingTime(const FighterData& fighter, std::shared_ptr<::BuildingData> infirmary) {
  // Works on a copy of the template, so the given record sets level and bonuses without touching
  // the shared template. The reference cast throws if the template is no Infirmary.
  Infirmary his = dynamic_cast<Infirmary&>(*CityConstruction::FindTemplate("Infirmary"));
  his.BuildingData = std::move(infirmary);
  return his.GetHealingTime(fighter);
}
QevResourcesCollection Infirmary::GetHealingCost(const FighterData& fighter) const {
  // 1 stands for the full cost; GetCostBonus may change it.
  float reduction = 1;
  GetCostBonus(reduction);
  return HealingTable::Of(fighter).GetTaskCost(HealingTaskPropertyLevels::HealthOf(fighter), reduction);
}

ActionBuilding::Action Infirmary::GetAction(const CityFighter& gladiator, const std::string&) const {
  return {TaskTypes::HEALING, GetHealingCost(*gladiator.Data), GetHealingTime(*gladiator.Data), true,
          GetTaskProperty(),  "NO_MONEY_TO_HEAL_MSG"};
}
float Infirmary::GetTimeOf(TaskTypes, const CityFighter& gladiator) const { return GetHealingTime(*gladiator.Data); }

ActionBuilding::ActionError Infirmary::CanDoAction(const CityFighter& gladiator, const std::string&,
                                                   bool showErrors) const {
  TaskTypes now = gladiator.GetCurrentAction();
  // One who is already healing gets past this check, though DoAction will still refuse him.
  if (now != TaskTypes::NONE && now != TaskTypes::HEALING) return Refuse({"GLADIATOR_BUSY"}, showErrors);
  // With 2 places, the third gladiator is refused while two tasks are active.
  if (GetActiveActionsInThisBuilding(TaskTypes::HEALING) >= GetMaxGladiatorsHealing())
    return Refuse({"_UPGRADE_INFIRMARY_TO_HEAL_MORE_GLADIATORS"}, showErrors);
  return {.canDoAction = true};
}
bool Infirmary::DoAction(CityFighter& gladiator, const std::string& context) {
  // Being healed is only logged; being busy is also shown to the player.
  if (gladiator.IsHealed()) {
    Log::Error("{0} needs no healing", gladiator.GetGladiatorName());
    return false;
  }
  if (!gladiator.IsIdle()) return Refuse({"GLADIATOR_BUSY"}, true).canDoAction;
  return ActionBuilding::DoAction(gladiator, context);
}

bool Infirmary::GetBonus(BonusTypes type, bool includeDonations, bool additive, float& value) const {
  bool found = ActionBuilding::GetBonus(type, includeDonations, additive, value);
  const auto& game = CurrentGame::ShownGame();
  for (GeneralBonusReason reason : {GeneralBonusReason::VIPPLAYER, GeneralBonusReason::DECORATION_STATUE}) {
    auto bonus = game ? game->GetGeneralBonus(reason, BonusTypes::HEALING_TRAINING_TIME) : nullptr;
    if (!bonus) continue;
    // Both bonuses build on what the base class left in value. Added to 0, bonuses of 0.1 and 0.2
    // give 0.3; multiplied into 1, bonuses of 0.9 and 0.8 give 0.72. A missing one changes
    // nothing.
    value = additive ? value + bonus->bonusValue : value * bonus->bonusValue;
    found = true;
  }
  return found;
}

void Infirmary::HandleTask(Task& task) {
  ActionBuilding::HandleTask(task);
  // Healing that was cut short by payment counts as done too; a cancelled one shows no particles.
  bool isDone = task.status == Status::COMPLETED || task.status == Status::QUICK_COMPLETED;
  if (isDone && task.type == TaskTypes::HEALING && !healParticles.empty())
    ParticleSystemManager::Instance()->Emit(healParticles, object->Position());
}
