/*
 * Decides whether a gladiator may train or rise in level here, and works out the price and time.
 * The promotion window means a level-up once there is enough experience and training until then;
 * GetAction, CanDoAction and DoAction all ask IsPromotion, so that they agree. A level-up goes
 * through CanLevelUp, which overrules a lack of places and running training or healing, and
 * StartAction then pauses or cancels that older task.
 */
#include "rules/city/buildings/TrainingBuilding.h"

#include "core/perks/PerksManager.h"
#include "core/tasks/TaskManager.h"
#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "rules/city/CityManager.h"
#include "rules/city/gladiators/CityFighter.h"
#include "rules/city/levels/BuildingSheet.h"
#include "rules/city/levels/TrainingLevelUpTraskProperty.h"
#include "rules/city/levels/TrainingTaskProperty.h"
#include "rules/gladiators/heroes/HeroFightersUnlocks.h"
#include "rules/gladiators/levels/FighterLevels.h"

DESCRIBE(TrainingBuilding) {
  type.Base<ActionBuilding>();
  FIELDS(type, trainingLevelUpTaskPropertyDefault, trainingLevelUpTaskPropertyTestB);
}
DESCRIBE(HeroResidence) { type.Base<TrainingBuilding>(); }

using Veltrin::TaskManaging::Status;
using Veltrin::TaskManaging::TaskManager;

int TrainingBuilding::GetMaxGladiatorLevel(int row) const {
  return BuildingSheet::Of(GetOriginalPrefabName())
      .Whole("MAX_GLADIATOR_LVL", row, "Training building max gladiator level");
}

// The cast is to a reference, so a property of another kind throws std::bad_cast instead of giving
// null.
TrainingTaskProperty& TrainingBuilding::Training() const {
  return dynamic_cast<TrainingTaskProperty&>(*GetTaskProperty());
}
TrainingLevelUpTraskProperty& TrainingBuilding::LevelingUp() const {
  return dynamic_cast<TrainingLevelUpTraskProperty&>(
      *ChooseProperty(trainingLevelUpTaskPropertyDefault, trainingLevelUpTaskPropertyTestB));
}

QevResourcesCollection TrainingBuilding::GetTrainingCost(const CityFighter& gladiator) const {
  float reduction = 1;
  GetCostBonus(reduction);
  return Training()
      .GetRequirements(gladiator.Data->GetMetaLevel(false))
      .GetTaskCost(gladiator.Data->training, reduction);
}
float TrainingBuilding::GetTrainingTime(const CityFighter& gladiator) const {
  return Training().GetRequirements(gladiator.Data->GetMetaLevel(false)).GetTaskTime(gladiator.Data->training, 1) *
         GetTimeBonusReduction(BonusTypes::HEALING_TRAINING_TIME);
}
// Gladiators pay by the level they rise to: at meta level 4 with offset 0 the requirements of 5
// are read. Heroes pay a package looked up by their present level, and the offset plays no part.
// Only the first cost of the list counts, and an empty list gives an empty collection.
QevResourcesCollection TrainingBuilding::GetLevelingUpCost(const CityFighter& gladiator, int levelOffset) const {
  int metaLevel = gladiator.Data->GetMetaLevel(false);
  auto& cost = gladiator.Data->type == FighterTypes::HERO
                   ? HeroFightersUnlocks::Get().GetCurrentPackageCost(metaLevel)
                   : LevelingUp().GetRequirements(metaLevel + 1 + levelOffset).cost;
  return cost.empty() ? QevResourcesCollection() : cost.front();
}
float TrainingBuilding::GetLevelingUpTime(const CityFighter& gladiator, int levelOffset) const {
  return LevelingUp().GetRequirements(gladiator.Data->GetMetaLevel(false) + 1 + levelOffset).time *
         GetTimeBonusReduction(BonusTypes::HEALING_TRAINING_TIME);
}

bool TrainingBuilding::IsPromotion(const CityFighter& gladiator, const std::string& context) {
  return context == PROMOTE_WINDOW && FighterLevels::HasEnoughExperience(*gladiator.Data);
}
// Must choose by the same test as CanDoAction, or the player would be checked for one kind of work
// and charged for the other.
ActionBuilding::Action TrainingBuilding::GetAction(const CityFighter& gladiator, const std::string& context) const {
  const char* missing = "BUY_RESOURCES_MESSAGE_TRAINING";
  if (IsPromotion(gladiator, context))
    return {TaskTypes::LEVELING_UP,
            GetLevelingUpCost(gladiator, 0),
            GetLevelingUpTime(gladiator, 0),
            false,
            &LevelingUp(),
            missing};
  return {TaskTypes::TRAINING, GetTrainingCost(gladiator), GetTrainingTime(gladiator), false, &Training(), missing};
}
float TrainingBuilding::GetTimeOf(TaskTypes type, const CityFighter& gladiator) const {
  return type == TaskTypes::LEVELING_UP ? GetLevelingUpTime(gladiator, 0) : GetTrainingTime(gladiator);
}

// The order decides which reason the player sees, and CanLevelUp builds on it: the refusals for
// class, house level and last level come before those it may overrule.
ActionBuilding::ActionError TrainingBuilding::CanDoAction(const CityFighter& gladiator, const std::string& context,
                                                          bool showErrors) const {
  if (gladiator.Data->type != type)
    return Refuse({"GLADIATOR_TYPE_TRAINING", {CityGladiators::GetHouseName(gladiator.Data->type)}}, showErrors);
  if (GetMaxGladiatorLevel() < gladiator.Data->GetMetaLevel(true))
    return Refuse({"UPGRADE_TRAINING_TO_TRAIN", {GetLocalizedName()}}, showErrors);
  if (IsPromotion(gladiator, context) && FighterLevels::IsLastLevel(*gladiator.Data))
    return Refuse({"GLADIATOR_MAX_LEVEL"}, showErrors);
  if (!gladiator.IsIdle()) return Refuse({"GLADIATOR_BUSY"}, showErrors);
  int training = GetActiveActionsInThisBuilding(TaskTypes::TRAINING);
  int busy = training + GetActiveActionsInThisBuilding(TaskTypes::LEVELING_UP);
  // Whom it served last may come back between two others, but not to train beside them.
  bool isOurs = currentGladiator && currentGladiator->GetId() == gladiator.GetId() &&
                (IsPromotion(gladiator, context) || training < GetMaxGladiatorsHealing());
  // With 1 place and a level-up running, training is 0 and busy is 1: the gladiator served last
  // still gets in, while for another 1 < 1 fails.
  if (isOurs || busy < GetMaxGladiatorsHealing()) return {.canDoAction = true};
  int houses =
      CityManager::Instance ? int(CityManager::Instance->entities.GetEntitiesOfType<TrainingBuilding>().size()) : 0;
  if (busy < houses) return Refuse({"UPGRADE_TRAINING_TO_TRAIN_MORE_GLADIATORS", {GetLocalizedName()}}, showErrors);
  return Refuse({"WAIT_TO_TRAIN"}, showErrors);
}

// Does not ask for experience itself; DoAction comes here only after IsPromotion has.
ActionBuilding::ActionError TrainingBuilding::CanLevelUp(const CityFighter& gladiator) const {
  ActionError error = CanDoAction(gladiator, PROMOTE_WINDOW, false);
  // These keys must match the ones CanDoAction refuses with, letter for letter; a key renamed
  // there alone would make promotions wait for a place.
  bool isFull = error.errorKey == "WAIT_TO_TRAIN" || error.errorKey == "UPGRADE_TRAINING_TO_TRAIN_MORE_GLADIATORS";
  TaskTypes now = gladiator.GetCurrentAction();
  // The last condition keeps one level-up from breaking off another, even when a different task
  // comes first in the gladiator's list.
  bool isInterrupted = error.errorKey == "GLADIATOR_BUSY" &&
                       (now == TaskTypes::TRAINING || now == TaskTypes::HEALING) &&
                       !TaskManager::Instance->HasTaskType(&gladiator, TaskTypes::LEVELING_UP);
  return isFull || isInterrupted ? ActionError{.canDoAction = true} : error;
}
bool TrainingBuilding::DoAction(CityFighter& gladiator, const std::string& context) {
  if (!IsPromotion(gladiator, context)) return ActionBuilding::DoAction(gladiator, context);
  if (CanLevelUp(gladiator).canDoAction) return PayAndStart(gladiator, context);
  // CanLevelUp asked silently, so the question is put again to show the player the reason for the
  // refusal.
  return CanDoAction(gladiator, context, true).canDoAction;
}

// The running task is fetched before the new one is added, since GetCurrentTask gives just the
// first active task and could not tell them apart afterwards.
bool TrainingBuilding::StartAction(CityFighter& gladiator, const Action& action) {
  auto before = action.type == TaskTypes::LEVELING_UP ? gladiator.GetCurrentTask() : nullptr;
  const bool isBrokenOff = before && before->type == TaskTypes::TRAINING;
  if (isBrokenOff) before->ChangeStatus(Status::PAUSED);  // before anybody hears of the new task and looks what runs
  if (!ActionBuilding::StartAction(gladiator, action)) {
    // A failed start must leave the gladiator training as before.
    if (isBrokenOff) before->ChangeStatus(Status::PROGRESS);
    return false;
  }
  // Healing is cancelled only after the start has succeeded; cancelled earlier, it would be lost
  // if the start failed.
  if (before && before->type == TaskTypes::HEALING) before->ChangeStatus(Status::CANCELLED, true);
  return true;
}

bool TrainingBuilding::GetBonus(BonusTypes type, bool includeDonations, bool additive, float& value) const {
  bool found = ActionBuilding::GetBonus(type, includeDonations, additive, value);
  const auto& game = CurrentGame::ShownGame();
  auto bonus =
      game ? game->GetGeneralBonus(GeneralBonusReason::DECORATION_STATUE, BonusTypes::HEALING_TRAINING_TIME) : nullptr;
  // When multiplied, the statue's bonus is itself the factor, while a perk is the share taken off:
  // a perk of 0.2 turns 1 into 0.8.
  if (bonus) value = additive ? value + bonus->bonusValue : value * bonus->bonusValue;
  float perk = includeDonations && type == BonusTypes::HEALING_TRAINING_TIME && !CurrentGame::isSpectator
                   ? PerksManager::GetBonus(PerkType::TRAINING_TIME)
                   : 0;
  if (perk > 0) value = additive ? value + perk : value * (1 - perk);
  return found || bonus || perk > 0;
}
