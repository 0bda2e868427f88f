/*
 * Prices waits and missing resources in hard coins and does what was bought. The Offer methods
 * only reckon a price or a refusal, while Finish, Heal and BuyMissing hand the deed to that
 * offer's Take. Finish and Heal reckon their offer anew when called, but BuyMissing keeps the
 * price it is given. HardCost holds the parts of a price and adds them up.
 */
#include "rules/city/QuickFinish.h"

#include "core/tasks/TaskManager.h"
#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "data/resources/QevResourcesManager.h"
#include "engine/base/log.h"
#include "rules/city/buildings/Infirmary.h"
#include "rules/gladiators/FighterManager.h"
#include "rules/gladiators/FighterSurroundings.h"

using namespace Veltrin::TaskManaging;

namespace {
const ResourcesManager& Resources() { return *QevResourcesManager::Instance; }
// The whole length decides whether it is free, the time left only sets the price: 30 seconds left
// of 600 are judged as 600.
Offer OfferWait(float wholeLength, float left) {
  return HardCost{.QuickCompleteCost = QuickFinish::IsFree(wholeLength) ? 0 : Resources().ConvertToHardCoin(left)}
      .ToOffer();
}

std::shared_ptr<BuildingData> FindInfirmary() {
  if (const GameData* game = CurrentGame::gameData.get())
    for (auto& [id, building] : game->buildings)
      if (id.find("Infirmary") != std::string::npos) return building;
  return nullptr;
}
}  // namespace

int HardCost::OfMissing(const Offer::Amounts& differences) {
  // Summed in 64 bits and capped at the end, since a sum such as 3,000,000,000 doesn't fit the int
  // returned.
  int64_t sum = 0;
  for (auto [type, difference] : differences) {
    // With 30 coins owned and a difference of -20, this adds 30 + 20 = 50.
    if (type == ResourceTypes::HARD_COIN) {
      if (differences.size() > 1)
        Log::Error("[ERROR] UNSUPPORTED CONVERSION FOR HARD COINS WHEN WE HAVE MULTIPLE COSTS");
      // They can't be bought with themselves: the whole price, which the player lacks, leads to the store.
      if (difference < 0) sum += int64_t(Resources().GetResource(type)) - difference;
    } else if (difference != 0) {
      sum += Resources().ConvertToHardCoin(type, difference);
    }
  }
  return int(std::min<int64_t>(sum, INT32_MAX));
}
// Empty entries and tasks that don't run are passed over. Of equals the earlier stays; without any
// the result is null, which OfWork prices at 0.
std::shared_ptr<Task> HardCost::FirstToEnd(const TaskList& tasks) {
  std::shared_ptr<Task> first;
  for (auto& task : tasks)
    if (task && task->status == Status::PROGRESS &&
        (!first || task->GetRemainingSeconds() < first->GetRemainingSeconds()))
      first = task;
  return first;
}
int HardCost::OfWork(const std::shared_ptr<Task>& task) {
  return task ? Resources().ConvertToHardCoin(float(task->GetRemainingSeconds())) : 0;
}
Offer HardCost::ToOffer() const {
  int sum = QuickCompleteCost + NeededResourcesCost + FinishOtherTasksCost;
  return sum > 0 ? Offer{.cost = {{ResourceTypes::HARD_COIN, sum}}} : Offer();
}

// The limit itself still counts: at 300 seconds, work of 300 is free and work of 301 isn't.
bool QuickFinish::IsFree(float wholeLength) {
  return FighterSurroundings::IsAbFeatureActive(CampaignTypes::FreeButton) && TaskManager::Instance &&
         wholeLength <= float(TaskManager::Instance->SecondsToAppearFreeButton());
}

Offer QuickFinish::OfferFinish(const Task& task) {
  if (!task.IsActive()) return {.refusal = {"NO_LONGER_AVAILABLE"}};
  if (task.status == Status::WAITING_MANUAL_COMPLETE) return {};  // its time is over
  return OfferWait(float(task.lengthInSeconds), float(task.GetRemainingSeconds()));
}
bool QuickFinish::Finish(const std::shared_ptr<Task>& task, const std::string& deed) {
  const bool waitsForItsPlace = task->type == TaskTypes::BUILDING_STATUE;
  return OfferFinish(*task).Take(deed, [&] {
    // This leaves only the deed. Work without a target, and a statue even with one, goes on to the
    // lines below.
    if (task->target && !waitsForItsPlace) return task->ChangeStatus(Status::QUICK_COMPLETED, true);
    task->SetProgress(1);
    if (TaskManager* tasks = TaskManager::Instance) tasks->EvaluateTasks();
    // At home the gladiator does so himself.
    auto trained = task->type == TaskTypes::TRAINING ? CurrentGame::Roster().GetFighter(task->targetId) : nullptr;
    if (trained) FighterLevels::ResetTrainingLost(*trained);
  });
}

// Only the task with the least time left is priced: of 300 and 60 seconds, the 60.
Offer QuickFinish::OfferMissing(const Offer::Amounts& differences, const HardCost::TaskList& inTheWay) {
  return HardCost{.NeededResourcesCost = HardCost::OfMissing(differences),
                  .FinishOtherTasksCost = HardCost::OfWork(HardCost::FirstToEnd(inTheWay))}
      .ToOffer();
}
bool QuickFinish::BuyMissing(const Offer& price, const Offer::Amounts& differences) {
  return price.Take("Needed Resources Window", [&] {
    Offer missing;
    // Turns the sign, so a lack of -40 is paid out as 40.
    for (auto [type, difference] : differences) missing.cost.push_back({type, -difference});
    missing.PayOut();
  });
}

Offer QuickFinish::OfferHealing(const FighterData& fighter) {
  auto infirmary = fighter.IsDead() ? FindInfirmary() : nullptr;
  if (!infirmary) return {.refusal = {"NO_LONGER_AVAILABLE"}};
  float seconds = Infirmary::GetHealingTime(fighter, infirmary);
  // Healing hasn't begun, so the whole length is also what is left.
  Offer offer = OfferWait(seconds, seconds);
  offer.seconds = seconds;
  return offer;
}
bool QuickFinish::Heal(FighterData& fighter) {
  return OfferHealing(fighter).Take("Infirmary", [&] { FighterManager::Instance().levels.ModifyHealth(fighter, 1); });
}
