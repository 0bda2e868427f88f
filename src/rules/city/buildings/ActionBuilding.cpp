/*
 * Carries a request for timed work on a gladiator from the check to the running task. DoAction
 * asks CanDoAction first, then PayAndStart takes the Action that the subclass describes and either
 * starts it or asks the player for what is missing. StartAction makes the offer once more and
 * creates the task inside its Take. RefreshActions later fits running tasks to changed times.
 */
#include "rules/city/buildings/ActionBuilding.h"

#include "core/tasks/TaskManager.h"
#include "core/texts/VeltrinLocalization.h"
#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "engine/base/log.h"
#include "rules/city/gladiators/CityFighter.h"
#include "rules/gladiators/FighterSurroundings.h"

DESCRIBE(ActionBuilding) {
  type.Base<Building>();
  FIELDS(taskPropertyDefault, taskPropertyTestB);
}

using Veltrin::TaskManaging::Status;
using Veltrin::TaskManaging::TaskManager;

// The test property counts only while its feature is active; if it isn't set, a warning is logged
// and the standard one serves.
QevTaskProperty* ActionBuilding::ChooseProperty(const AssetRef<QevTaskProperty>& standard,
                                                const AssetRef<QevTaskProperty>& testB) {
  if (!FighterSurroundings::IsAbFeatureActive(CampaignTypes::FtueTimes)) return standard.Get();
  if (testB) return testB.Get();
  Log::Warning("ERROR trying to get TestB, returning default: {0}", standard.Path());
  return standard.Get();
}

int ActionBuilding::GetActiveActionsInThisBuilding(TaskTypes type) const {
  return TaskManager::Instance ? TaskManager::Instance->CountActiveTasksFromSource(this, type) : 0;
}

ActionBuilding::ActionError ActionBuilding::Refuse(const Refusal& why, bool showErrors) {
  ActionError error{false, why.Text(), why.key};
  if (showErrors && CityScreen::current) CityScreen::current->ShowError(error.errorMsg);
  return error;
}

bool ActionBuilding::DoAction(CityFighter& gladiator, const std::string& context) {
  return CanDoAction(gladiator, context, true).canDoAction && PayAndStart(gladiator, context);
}

Offer ActionBuilding::OfferAction(const CityFighter& gladiator, const std::string& context) const {
  return OfferAction(gladiator, GetAction(gladiator, context));
}
Offer ActionBuilding::OfferAction(const CityFighter& gladiator, const Action& action) const {
  Offer offer{.cost = {action.cost}, .seconds = action.seconds, .place = *object};
  // No task manager counts as a busy gladiator, so the offer carries a refusal in both cases.
  if (!TaskManager::Instance || !TaskManager::Instance->HasRoomFor(gladiator)) offer.refusal = {"GLADIATOR_BUSY"};
  return offer;
}

// False can also mean that the player is still being asked: the work may begin later, from the
// callback.
bool ActionBuilding::PayAndStart(CityFighter& gladiator, const std::string& context) {
  Action action = GetAction(gladiator, context);
  Offer offer = OfferAction(gladiator, action);
  if (offer.IsAffordable()) return StartAction(gladiator, action);
  if (!CityScreen::current) return false;
  CityScreen::Need need{
      VeltrinLocalization::Get(action.messageKey, {gladiator.GetGladiatorName()}), {}, offer.GetDifferences()};
  // The answer comes later, so building and gladiator are tested again, and the action is built
  // anew with the time and cost of that moment.
  CityScreen::current->AskForMissing(
      need, [building = Ref<ActionBuilding>(*this), who = Ref<CityFighter>(gladiator), context](bool paid, int) {
        if (paid && building && who) building->StartAction(*who, building->GetAction(*who, context));
      });
  return false;
}

bool ActionBuilding::StartAction(CityFighter& gladiator, const Action& action) {
  return OfferAction(gladiator, action).Take(EnumName(action.type), [&] {
    currentGladiator = gladiator;
    TaskManager::Instance->CreateTask(gladiator, action.seconds, action.type, action.autoComplete, action.property,
                                      false, this);
  });
}

void ActionBuilding::QuickCompleteAction(const CityFighter& gladiator) {
  if (auto task = gladiator.GetCurrentTask()) return task->ChangeStatus(Status::QUICK_COMPLETED, true);
  Log::Error("Rare ERROR, {0} does nothing that could be finished", gladiator.GetGladiatorName());
}

float ActionBuilding::GetTimeBonusReduction(BonusTypes type) const {
  float value = 1;
  // What GetBonus may have left in the value counts only if it returns true.
  return GetBonus(type, true, false, value) ? value : 1;
}
bool ActionBuilding::GetCostBonus(float& costReduction) {
  // Set first, so that the caller can multiply by it whatever the result.
  costReduction = 1;
  const auto& game = CurrentGame::ShownGame();
  auto bonus =
      game ? game->GetGeneralBonus(GeneralBonusReason::DECORATION_STATUE, BonusTypes::HEALING_TRAINING_COST) : nullptr;
  if (bonus) costReduction = bonus->bonusValue;
  return bonus != nullptr;
}

void ActionBuilding::RefreshActions() {
  if (!TaskManager::Instance) return;
  for (auto& task : TaskManager::Instance->GetActiveTasksFromSource(this)) {
    auto* gladiator = dynamic_cast<CityFighter*>(task->target.Get());
    if (!gladiator) continue;
    // Read before the length changes and set again after it: a task at 0.5 of 600 seconds that now
    // takes 400 stays at 0.5, with 200 left.
    float progress = task->GetProgress();
    task->ChangeLength(GetTimeOf(task->type, *gladiator));
    task->SetProgress(progress);
  }
}
