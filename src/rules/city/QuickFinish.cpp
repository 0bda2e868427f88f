#include "rules/city/QuickFinish.h"

#include "core/tasks/TaskManager.h"
#include "data/player/CurrentGame.h"
#include "data/player/RosterRecords.h"
#include "data/resources/QevResourcesManager.h"
#include "rules/gladiators/FighterSurroundings.h"
#include "rules/gladiators/levels/FighterLevels.h"

using namespace Veltrin::TaskManaging;

bool QuickFinish::IsFree(float wholeLength) {
  return FighterSurroundings::IsAbFeatureActive(CampaignTypes::FreeButton) && TaskManager::Instance &&
         wholeLength <= float(TaskManager::Instance->SecondsToAppearFreeButton());
}

Offer QuickFinish::OfferFinish(const Task& task) {
  if (!task.IsActive()) return {.refusal = {"NO_LONGER_AVAILABLE"}};
  if (IsFree(float(task.lengthInSeconds))) return {};
  int price = QevResourcesManager::Instance->ConvertToHardCoin(float(task.GetRemainingSeconds()));
  return {.cost = {{ResourceTypes::HARD_COIN, price}}};
}

bool QuickFinish::Finish(const std::shared_ptr<Task>& task, const std::string& deed) {
  return OfferFinish(*task).Take(deed, [&] {
    if (task->target) return task->ChangeStatus(Status::QUICK_COMPLETED, true);
    task->SetProgress(1);
    if (TaskManager* tasks = TaskManager::Instance) tasks->EvaluateTasks();
    // At home the gladiator does so himself.
    auto trained = task->type == TaskTypes::TRAINING ? CurrentGame::Roster().GetFighter(task->targetId) : nullptr;
    if (trained) FighterLevels::ResetTrainingLost(*trained);
  });
}
